import { TestBed } from '@angular/core/testing';
import { Loadable } from '@app/providers/loadable';
import type { GrievanceTile } from '../work-dashboard.records';
import { GrievanceSummaryComponent } from './grievance-summary.component';

describe('GrievanceSummaryComponent', () => {
  it('counts only the grievances of the selected sources', async () => {
    const tile = (tckt_srce_id: number, inprgrs: number, clsd: number): GrievanceTile => ({
      tckt_srce_id,
      tckt_srce_nm: `Source ${tckt_srce_id}`,
      rcvd: inprgrs + clsd,
      inprgrs,
      clsd,
      opn_sla_tkt_ct: 1,
    });
    const tiles = new Loadable<GrievanceTile[]>([]);
    tiles.setData([tile(1, 4, 6), tile(2, 8, 12)]);
    const fixture = TestBed.createComponent(GrievanceSummaryComponent);
    fixture.componentRef.setInput('grievancesBySource', tiles);
    const element: HTMLElement = fixture.nativeElement;
    const press = async (name: string) => {
      await fixture.whenStable();
      const buttons = [...element.querySelectorAll<HTMLElement>('button, ion-button')];
      buttons.find(({ textContent }) => textContent.includes(name))!.click();
      await fixture.whenStable();
    };
    const totals = () =>
      [...element.querySelectorAll('.summary strong')].map(({ textContent }) => parseInt(textContent));

    await press('By source');
    expect(totals()).toEqual([12, 18, 28, 2]);
    await press('Source 2');
    expect(totals()).toEqual([8, 12, 19, 1]);
    tiles.setData([tile(1, 4, 6)]);
    await fixture.whenStable();
    expect(totals()).toEqual([0, 0, 0, 0]);
    await press('All sources');
    expect(totals()).toEqual([4, 6, 9, 1]);
  });
});
