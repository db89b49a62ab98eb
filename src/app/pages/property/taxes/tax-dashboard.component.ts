import { Component, computed, inject, input, viewChild } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { hasLevel } from '@app/providers/roles';
import { route } from '@app/providers/api-service/route';
import { sameId } from '@app/providers/compare';
import { Session } from '@app/providers/api-service/session';
import { CurrentSecretariat } from '@app/providers/api-service/current-secretariat';
import { Loadable } from '@app/providers/loadable';
import { rememberedChoice, openedRecord } from '@app/providers/screens/screens';
import { AreaFigures } from '@app/town/area-figures/area-figures';
import { AreaFiguresComponent } from '@app/town/area-figures/area-figures.component';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { AreaColumn } from '@app/ui/area-table/area-table.component';
import { ChartSeries } from '@app/ui/chart-box/chart-box.component';
import { LabelRow } from '@app/ui/label-rows/label-rows.component';
import { formatDate } from '@app/providers/days';
import { scaleAmounts } from './money';
import { TAX_LEVELS, TaxLevel, taxRoutes } from './tax-levels';
import { AssessmentTaxRow, HouseholdTaxRow, TaxAmounts, TaxTotalRow, OpenedTaxArea } from './taxes.records';

const AMOUNT_PAIRS: [
  caption: string,
  demand: string,
  collection: string,
  keyof TaxAmounts,
  keyof TaxAmounts,
][] = [
  [
    'Current Demand / Current Collection',
    'Current Year Demand',
    'Current Year Collection',
    'crnt_yr_dmnd_ct',
    'crnt_yr_clctn_ct',
  ],
  [
    'Current Penalty Demand / Current Penalty Collection',
    'Current Year Penalty Demand',
    'Current Year Penalty Collection',
    'crnt_yr_pnlty_dmnd_ct',
    'crnt_yr_pnlty_clctn_ct',
  ],
  ['Arrear Demand / Arrear Collection', 'Arrear Demand', 'Arrear Collection', 'arr_dmnd_ct', 'arr_clctn_ct'],
  [
    'Arrear Penalty Demand / Arrear Penalty Collection',
    'Arrear Penatly Demand',
    'Arrear Penalty Collection',
    'arr_pnlty_dmnd_ct',
    'arr_pnlty_clctn_ct',
  ],
];
const isPenalty = ([caption]: (typeof AMOUNT_PAIRS)[number]) => caption.includes('Penalty');
const PAIRS_WITHOUT_PENALTIES = AMOUNT_PAIRS.filter((pair) => !isPenalty(pair));

const ASSESSMENT_TYPE_NAMES = {
  municipal: {
    '1': 'Private Property',
    '2': 'Vacant Land',
    '3': 'State Government Property',
    '4': 'Central Government Property',
  },
  water: { '1': 'Metered Tax', null: 'Metered Tax', '2': 'Non-Metered Tax' },
} as const satisfies Record<string, Record<string, string>>;

interface AssessmentTypeRow extends AssessmentTaxRow {
  title: string;
}

const ASSESSMENT_TYPE_COLUMNS: AreaColumn<AssessmentTypeRow>[] = [
  ['', 'title'],
  ['No.of Assesments', 'ttl_assmnt_ct'],
  ['Total Demand', 'ttl_dmnd'],
  ['Total Collection', 'ttl_clctn'],
  ['Percentage of Collection', (row) => `${row.prcnt || 0}%`],
];

@Component({
  selector: 'app-tax-dashboard',
  imports: [UI_COMPONENTS, AreaFiguresComponent],
  templateUrl: './tax-dashboard.component.html',
  styles: `
    :host {
      display: contents;
    }
    small {
      display: block;
      font-size: 1rem;
      font-weight: 400;
    }
    ion-card {
      padding: 12px;
    }
    ion-card h2 {
      margin: 0 0 8px;
      font-size: 1rem;
      font-weight: 700;
    }
  `,
})
export class TaxDashboardComponent {
  private readonly api = inject(Api);
  private readonly role = inject(Session).role;
  private readonly workplace = inject(Session).workplace;
  private readonly currentSecretariat = inject(CurrentSecretariat);

  readonly level = input.required<TaxLevel>();
  /** Id of the secretariat or town. Default: the user's own. */
  readonly id = input<string>();
  private readonly openedArea = openedRecord<OpenedTaxArea>();

  protected readonly segment = rememberedChoice<'municipal' | 'water'>(() => 'municipal');
  /** Whether charts are shown instead of lists. */
  protected readonly showsCharts = rememberedChoice(() => false);
  protected readonly day = rememberedChoice(() => '');
  private readonly hasSearched = rememberedChoice(() => false);
  protected readonly taxLabels = { municipal: 'Property Tax', water: 'Water Tax' };
  protected readonly formatDate = formatDate;

  protected readonly totals = new Loadable<TaxTotalRow[]>([]);
  protected readonly assessments = new Loadable<AssessmentTaxRow[]>([]);

  private readonly isPropertyTax = computed(() => this.segment() === 'municipal');
  private readonly isOfSelectedTax = ({ tx_type_id }: { tx_type_id: number | string }) =>
    sameId(tx_type_id, this.isPropertyTax() ? 1 : 2);

  private readonly back = computed(() => {
    const isState = hasLevel('state', this.role());
    const town = this.openedArea()?.town;
    if (this.level() === 'svm' && town) return route`/app/tabs/tax/ulb?id=${town}`;
    if (this.level() === 'svm' && (isState || hasLevel('town', this.role()))) return '/app/tabs/tax/ulb';
    return this.level() === 'ulb' && isState ? '/app/tabs/tax/state' : '/app/tabs/tickets';
  });

  protected readonly assessmentTypeRows = computed(() => {
    const names: Record<string, string> = ASSESSMENT_TYPE_NAMES[this.segment()];
    const rows = this.assessments.value().filter(this.isOfSelectedTax);
    return [...new Set(Object.values(names))].flatMap((title): AssessmentTypeRow[] => {
      const row = rows.findLast(({ prprty_typ_id: id }) => id !== null && names[id] === title);
      return row ? [{ ...row, title }] : [];
    });
  });
  protected readonly assessmentTypeColumns = ASSESSMENT_TYPE_COLUMNS;

  private readonly areaFigures = viewChild.required<AreaFiguresComponent<HouseholdTaxRow>>('areaFigures');
  private readonly amountPairs = computed(() =>
    this.isPropertyTax() ? AMOUNT_PAIRS : PAIRS_WITHOUT_PENALTIES,
  );
  private readonly amountColumns = computed(() =>
    this.amountPairs().map(([caption, , , demandKey, collectionKey]) => {
      const format = (row?: HouseholdTaxRow) => `${row?.[demandKey] || 0} / ${row?.[collectionKey] || 0}`;
      return [caption, format, 'words'] as const;
    }),
  );

  private readonly request = computed(() => ({
    routes: taxRoutes(this.level(), this.id()),
    post: this.hasSearched() ? { date: this.day() || null } : {},
  }));
  protected readonly areaSettings = computed((): AreaFigures<HouseholdTaxRow> => {
    const { title, smallerAreas } = TAX_LEVELS[this.level()];
    return {
      heading: title,
      back: this.back(),
      startArea: () => ({}),
      request: () => [this.request().routes.households, { post: this.request().post }],
      includes: this.isOfSelectedTax,
      table: () => ({
        heading: `${smallerAreas?.heading} wise taxes`,
        columns:
          smallerAreas && !this.showsCharts()
            ? [[smallerAreas.heading, smallerAreas.nameKey], ...this.amountColumns()]
            : [],
        figuresPerLine: 2,
        screenOf:
          smallerAreas &&
          ((it) => [
            route`/app/tabs/tax/${smallerAreas.level}?id=${it[smallerAreas.idKey]}`,
            { town: this.id(), name: it[smallerAreas.nameKey] } satisfies OpenedTaxArea,
          ]),
      }),
    };
  });

  protected readonly charts = computed(() => {
    const row = this.totals.value().findLast((it) => sameId(it.tx_type_id, 1) === this.isPropertyTax());
    const penalties = this.amountPairs().filter(isPenalty);
    return [...PAIRS_WITHOUT_PENALTIES, ...penalties].map(
      ([, demand, collection, demandKey, collectionKey]) => {
        const { unit, values } = scaleAmounts([row?.[demandKey], row?.[collectionKey]]);
        const series: ChartSeries[] = [
          { label: demand, values: [values[0], null], colour: 'secondary' },
          { label: collection, values: [null, values[1]], colour: 'success' },
        ];
        return { title: `${demand} vs ${collection}`, unit, series };
      },
    );
  });

  /** Returns the heading, such as "Hill Ward · Water Tax". */
  protected createHeading(rows: readonly HouseholdTaxRow[]) {
    const own = this.id() ? undefined : this.workplace();
    const isCommon = (name: 'svm_nm' | 'ulb_nm') => rows.every((row) => row[name] === rows[0][name]);
    const common = TAX_LEVELS[this.level()].areaNameKeys.filter(isCommon);
    const names = [this.openedArea()?.name, ...common.flatMap((name) => [rows[0]?.[name], own?.[name]])];
    const areaName = common.length ? names.find(Boolean) : 'State';
    return [areaName, this.taxLabels[this.segment()]].filter(Boolean).join(' · ');
  }

  /** Finds the row of the secretariat: the server may send those of the whole town. */
  protected findSecretariatRow(rows: readonly HouseholdTaxRow[]) {
    return rows.find(({ svm_id }) => sameId(svm_id, this.id() || this.currentSecretariat.id())) ?? rows[0];
  }

  protected summaryRows(row?: HouseholdTaxRow): LabelRow[] {
    return [
      ['Total Households', row?.ttl_hs_hld || 0],
      ...this.amountColumns().map(([caption, format]): LabelRow => [caption, format(row)]),
    ];
  }

  protected search() {
    this.hasSearched.set(true);
    this.loadTotals();
    this.areaFigures().load();
  }

  protected loadTotals() {
    const { routes, post } = this.request();
    return this.api.load(this.totals, routes.totals, { post, quiet: true });
  }

  protected loadAssessmentTypes() {
    const { routes, post } = this.request();
    return this.api.load(this.assessments, routes.types, { post, quiet: true });
  }
}
