import {
  Component,
  DestroyRef,
  ElementRef,
  computed,
  effect,
  inject,
  input,
  signal,
  viewChild,
} from '@angular/core';
import type { Chart, ChartConfiguration } from 'chart.js';
import { whenIdle } from '../when-idle';

/** Tell the slices of a ring apart where colours don't. */
const SIGNS: Partial<Record<string, string>> = { success: '●', warning: '■', danger: '▲', secondary: '◆' };

type ChartColour = 'primary' | 'secondary' | 'tertiary' | 'success' | 'warning' | 'danger' | 'medium';

/** One line, one row of bars, or one ring of a doughnut, the outermost first. */
export interface ChartSeries {
  label: string;
  /** null leaves a gap */
  values: (number | null)[];
  /** one for all values, or one for each */
  colour: ChartColour | ChartColour[];
  /** names of this ring's slices, where they aren't the labels of all */
  names?: string[];
  /** thickness of a ring beside the others */
  weight?: number;
}

/** A chart with its values written on it and the names of its colours below. Content stands in a doughnut's hole. */
@Component({
  selector: 'app-chart-box',
  template: `
    <div class="area" [style.height.px]="height()">
      <canvas #canvas role="img" [attr.aria-label]="inWords()"></canvas>
      <ng-content />
    </div>
    @if (legend()) {
      <ul aria-hidden="true">
        @for (entry of entries(); track $index) {
          <li
            [style.--colour]="'var(--ion-color-' + entry.colour + ')'"
            [attr.data-sign]="kind() === 'doughnut' ? signs[entry.colour] : null"
          >
            {{ entry.name }}
          </li>
        }
      </ul>
    }
  `,
  styles: `
    :host {
      display: block;
    }
    .area {
      position: relative;
      display: grid;
      place-items: center;
    }
    canvas {
      position: absolute;
    }
    ul {
      display: flex;
      flex-wrap: wrap;
      justify-content: center;
      gap: 4px 12px;
      margin: 12px 0 0;
      padding: 0;
      list-style: none;
      font-size: 0.9375rem;
      font-weight: 700;
    }
    li {
      display: flex;
      align-items: center;
      gap: 6px;
    }
    li::before {
      content: '';
      width: 12px;
      height: 12px;
      background: var(--colour);
    }
    li[data-sign]::before {
      content: attr(data-sign);
      width: auto;
      height: auto;
      color: var(--colour);
      background: none;
    }
  `,
})
export class ChartBoxComponent {
  protected readonly signs = SIGNS;

  readonly kind = input.required<'doughnut' | 'line' | 'bar'>();
  readonly series = input.required<ChartSeries[]>();
  readonly labels = input<string[]>([]);
  /** follows each number of the scale */
  readonly unit = input('');
  readonly height = input(200);
  /** Off where the figures beside the chart name its colours. */
  readonly legend = input(true);

  private readonly canvas = viewChild.required<ElementRef<HTMLCanvasElement>>('canvas');
  private readonly library = signal<typeof import('./chart-library') | null>(null);
  /** Before it stands on the screen there are neither colours nor a size. */
  private readonly isThere = signal(false);
  private chart?: Chart;

  /** Slices have a colour each, the innermost ring first; lines and bars have one together. */
  protected readonly entries = computed(() =>
    this.kind() === 'doughnut'
      ? this.series()
          .toReversed()
          .flatMap((ring) => this.slices(ring))
      : this.series().map(({ label, colour }) => ({ name: label, colour: [colour].flat()[0] })),
  );

  protected readonly inWords = computed(() =>
    this.series()
      .map(
        (one) =>
          `${one.label}: ${this.slices(one)
            .map(({ name, value }) => `${name} ${value == null ? '-' : `${value}${this.unit()}`}`)
            .join(', ')}`,
      )
      .join('; '),
  );

  constructor() {
    whenIdle(() =>
      import('./chart-library').then(
        (library) => this.library.set(library),
        () => undefined, // without it the figures around the chart still stand
      ),
    );
    const size = new ResizeObserver(([{ contentRect }]) => {
      if (contentRect.width) this.isThere.set(true);
    });
    size.observe(inject<ElementRef<HTMLElement>>(ElementRef).nativeElement);
    effect(() => {
      const library = this.library();
      if (library && this.isThere()) this.draw(library);
    });
    inject(DestroyRef).onDestroy(() => {
      size.disconnect();
      this.chart?.destroy();
    });
  }

  private draw({ Chart }: typeof import('./chart-library')) {
    const { type, data, options } = this.configuration();
    if (!this.chart) {
      this.chart = new Chart(this.canvas().nativeElement, { type, data, options });
      return;
    }
    this.chart.data = data;
    this.chart.options = options!;
    this.chart.update();
  }

  private slices({ names = this.labels(), values, colour }: ChartSeries) {
    const colours = [colour].flat();
    return values.map((value, i) => ({ name: names[i], value, colour: colours[i] ?? colours[0] }));
  }

  private configuration(): ChartConfiguration {
    const style = getComputedStyle(this.canvas().nativeElement);
    const paint = (name: ChartColour) => style.getPropertyValue(`--ion-color-${name}`);
    const kind = this.kind();
    const isDoughnut = kind === 'doughnut';
    const font = { family: style.fontFamily, size: 15 };
    const longest = Math.max(
      ...this.series().flatMap(({ values }) => values.map((it) => `${it ?? ''}`.length)),
    );
    const room = this.canvas().nativeElement.parentElement!.clientWidth - 50;
    const isTight = kind === 'line' && longest * 9 * this.labels().length > room;
    return {
      type: kind,
      data: {
        labels: this.labels(),
        datasets: this.series().map((one) => ({
          label: one.label,
          data: one.values,
          backgroundColor: Array.isArray(one.colour) ? one.colour.map(paint) : paint(one.colour),
          borderColor: isDoughnut ? '#fff' : paint([one.colour].flat()[0]),
          borderWidth: kind === 'line' ? 2 : 1,
          weight: one.weight,
          grouped: false,
        })),
      },
      options: {
        animation: false,
        maintainAspectRatio: false,
        indexAxis: kind === 'bar' ? 'y' : 'x',
        // the last point's number is wider than the point, and a bar's stands beside its end
        ...(kind === 'line' && { layout: { padding: { right: 14, top: isTight ? 9 * longest : 0 } } }),
        ...(kind === 'bar' && { layout: { padding: { right: 9 * longest + 8 } } }),
        ...(isDoughnut && { cutout: '50%' }),
        scales: isDoughnut
          ? {}
          : {
              [kind === 'bar' ? 'x' : 'y']: {
                beginAtZero: true,
                ...(kind === 'line' && { grace: '15%' }),
                ticks: { font, callback: (tick: number | string) => `${tick}${this.unit()}` },
              },
              // The first and the last value have room beside the scale.
              [kind === 'bar' ? 'y' : 'x']: { offset: true, ticks: { font, maxRotation: 90 } },
            },
        plugins: {
          datalabels: {
            // A slice or a bar of nothing has no room for it.
            display: ({ dataset, dataIndex }) => kind === 'line' || Number(dataset.data[dataIndex]) > 0,
            color: isDoughnut ? '#fff' : ({ dataset }) => dataset.borderColor as string,
            font: { ...font, weight: 'bold' },
            ...(isDoughnut &&
              this.legend() && {
                formatter: (value, { datasetIndex, dataIndex }) =>
                  [SIGNS[this.slices(this.series()[datasetIndex])[dataIndex].colour], value].join(' '),
              }),
            // Numbers that would run into each other stand upright.
            ...(isTight && { rotation: -90, offset: 4 * longest - 4 }),
            // Two lines that run close together have their numbers on either side.
            ...(kind === 'line' && { align: ({ datasetIndex }) => (datasetIndex % 2 ? 'bottom' : 'top') }),
            ...(kind === 'bar' && { anchor: 'end', align: 'end' }),
          },
          tooltip: {
            callbacks: {
              ...(isDoughnut && {
                title: () => '',
                label: ({ datasetIndex, dataIndex, raw }) => {
                  const { names = this.labels() } = this.series()[datasetIndex];
                  return `${names[dataIndex]}: ${raw}`;
                },
              }),
            },
          },
        },
      },
    };
  }
}
