import { TestBed } from '@angular/core/testing';
import { until } from '@testing/server';
import { ChartBoxComponent, ChartSeries } from './chart-box.component';
import { Chart } from './chart-library';

describe('ChartBoxComponent', () => {
  const rings = (breached: number): ChartSeries[] => [
    {
      label: 'SLA',
      sliceNames: ['Within', 'Breached'],
      values: [9, breached],
      colour: ['secondary', 'danger'],
    },
    { label: 'Status', sliceNames: ['Open', 'Closed'], values: [4, 7], colour: ['warning', 'success'] },
  ];

  it('updates the existing chart when the figures change', async () => {
    const fixture = TestBed.createComponent(ChartBoxComponent);
    fixture.componentRef.setInput('kind', 'doughnut');
    fixture.componentRef.setInput('series', rings(2));
    await fixture.whenStable();
    const element: HTMLElement = fixture.nativeElement;
    const canvas = element.querySelector('canvas')!;
    await until(() => expect(Chart.getChart(canvas)).toBeTruthy());
    const chart = Chart.getChart(canvas)!;

    fixture.componentRef.setInput('series', rings(5));
    await fixture.whenStable();
    expect(Chart.getChart(canvas)).toBe(chart);
    expect(chart.data.datasets[0].data).toEqual([9, 5]);
    expect(canvas.ariaLabel).toContain('Breached 5');
    expect([...element.querySelectorAll('li')].map((entry) => entry.textContent.trim())).toEqual([
      'Open',
      'Closed',
      'Within',
      'Breached',
    ]);

    fixture.destroy();
    expect(Chart.getChart(canvas)).toBeUndefined();
  });

  it('draws with the theme colours when the chart is added to the page late', async () => {
    const fixture = TestBed.createComponent(ChartBoxComponent);
    fixture.componentRef.setInput('kind', 'line');
    fixture.componentRef.setInput('series', [{ label: 'Waste', values: [3, 4], colour: 'success' }]);
    const element: HTMLElement = fixture.nativeElement;
    const page = element.parentElement!;
    element.remove();
    await fixture.whenStable();
    // Wait, to notice if the chart is drawn too early.
    await new Promise((resolve) => setTimeout(resolve, 300));
    page.append(element);
    const canvas = element.querySelector('canvas')!;
    await until(() => expect(Chart.getChart(canvas)?.data.datasets[0].borderColor).toBeTruthy());
  });

  it('leaves room for the number beside the longest bar', async () => {
    const fixture = TestBed.createComponent(ChartBoxComponent);
    fixture.componentRef.setInput('kind', 'bar');
    fixture.componentRef.setInput('labels', ['']);
    fixture.componentRef.setInput('unit', 'Cr');
    fixture.componentRef.setInput('series', [{ label: 'Demand', values: [12345], colour: 'secondary' }]);
    const element: HTMLElement = fixture.nativeElement;
    element.style.width = '304px';
    await fixture.whenStable();
    const canvas = element.querySelector('canvas')!;
    await until(() => expect(Chart.getChart(canvas)).toBeTruthy());
    const { width, height } = canvas;
    const edge = canvas.getContext('2d')!.getImageData(width - 2, 0, 2, height).data;
    expect(edge.filter(Boolean)).toHaveLength(0);
  });
});
