import { ComponentFixture, TestBed } from '@angular/core/testing';
import { requestOf, requestsOf, settle, typeInto, until } from '@testing/server';
import { Session } from '@app/providers/api-service/session';
import { KeyValueStore } from '@app/providers/device/key-value-store';
import { Drafts } from '@app/providers/forms/drafts';
import { DevicePosition } from '@app/providers/device/position';
import { Modals } from '@app/ui/page/modals';
import { CreateGrievancePage } from './create-grievance.page';

const TICKET = 'admin/web/e-complaints/tickets';

const CATEGORY = {
  ctgry: { tckt_ctgry_id: 101, tckt_ctgry_nm: 'Solid Waste' },
  sbCtgry: { tckt_sb_ctgry_id: 1011, tckt_sb_ctgry_nm: 'Dead Animal', tckt_ctgry_id: 101 },
  public_in: 1,
};
const WORK = { sbCtgry: { tckt_ctgry_id: 1204, optn_nm: 'Canteens' }, public_in: 0 };
const ASSIGNEE = { usr_id: 21, tm_id: 3, pstn_id: 8121, usr_nm: 'Farid' };
const OWN = { svm_id: 501, svm_nm: 'Gandhi Nagar-1', svm_qdrn_cd: '2100501' };
const LAKE = { svm_id: 503, svm_nm: 'Lake View-3', svm_qdrn_cd: '2100503' };
const HILL = { svm_id: 504, svm_nm: 'Hill View-4', svm_qdrn_cd: '2100504' };

describe('CreateGrievancePage', () => {
  let screen: ComponentFixture<CreateGrievancePage>;

  const open = async (inputs: object, lctn: object, { hrchy_id = 1, lat = 16.5 } = {}) => {
    TestBed.inject(Session).storeRecord('UsrDtls', { user: { usr_id: 11, roles: { hrchy_id }, lctn } });
    const position = vi.spyOn(TestBed.inject(DevicePosition), 'getLocation');
    position.mockResolvedValue({ lat, lng: 80.6, accuracy: 5, time: 0 });
    screen = TestBed.createComponent(CreateGrievancePage);
    for (const [name, value] of Object.entries(inputs)) screen.componentRef.setInput(name, value);
    screen.autoDetectChanges();
    await screen.whenStable();
  };
  const replyTo = async (rte: string, data: unknown, method = 'POST') => {
    const request = await until(() => requestOf(rte, method));
    request.flush({ status: 200, data });
    await settle();
    await screen.whenStable();
    return request.data;
  };
  const find = (label: string): HTMLElement & { value: string } =>
    [...screen.nativeElement.querySelectorAll('input, textarea, button, ion-button')].find((it) =>
      [it.ariaLabel, it.labels?.[0]?.textContent, it.textContent].some((text) =>
        text?.trim().startsWith(label),
      ),
    );
  const type = (label: string, text: string) => {
    typeInto(find(label), text);
  };
  const choose = async (label: string, id: number) => {
    vi.spyOn(TestBed.inject(Modals), 'open').mockResolvedValue([`${id}`]);
    find(label).click();
    await settle();
  };
  const created = async () => (await until(() => requestOf(TICKET, 'POST'))).data;
  const submit = () => {
    find('Submit').click();
    return created();
  };

  it('assigns a grievance to the employee responsible for its category', async () => {
    await open(CATEGORY, { ...OWN, wrd_id: 11 });
    await replyTo('open/wards', [{ wrd_id: 11, wrd_nm: 'Ward 1', wrd_nu: 1 }], 'GET');
    await replyTo('open/ward/sachivalayams/11', [OWN]);
    const employeeQuery = await replyTo('support/employee', [ASSIGNEE]);
    expect(employeeQuery).toEqual({ tckt_sb_ctgry_id: 1011, svm_id: '2100501' });

    type('Address', '14-2, Weavers Street');
    type('Describe', 'Since Monday');
    const search = () => screen.nativeElement.querySelector('.phone ion-button').click();
    search();
    type('Phone No', '9000000109');
    search();
    await replyTo('admin/web/customer/search', []);
    type('Phone No', '9000000110');
    search();
    await replyTo('admin/web/customer/search', [{ ctzn_id: 3001, ctzn_nm: 'Padma', addr_tx: null }]);
    expect(await submit()).toEqual({
      attachments: [],
      ctzn_id: 3001,
      ctzn_ph: '9000000110',
      ctzn_nm: 'Padma',
      addr_tx: '14-2, Weavers Street',
      lng_dscn_tx: 'Since Monday',
      sprt_tm_id: 3,
      sprt_usr_id: 21,
      pstn_id: 8121,
      sprt_usr_nm: 'Farid',
      tckt_ctgry_id: 101,
      ctzn_in: 1,
      svm_id: 501,
      tckt_sb_ctgry_id: 1011,
      tckt_type_id: 2,
      tkt_srce_id: 1000004,
      wrd_id: 11,
      wrd_nu: 1,
      lat: 16.5,
      lng: 80.6,
    });
  });

  it('creates an internal ticket without an assignee', async () => {
    await open(WORK, { ...OWN, wrd_id: 11 });
    await replyTo('support/employee', []);
    await replyTo('open/wards', [], 'GET');
    type('Describe', 'Meals late');
    await settle();
    const body = await submit();
    expect(body).toMatchObject({
      ...{ tckt_ctgry_id: 1204, tckt_sb_ctgry_id: 1204, ctzn_in: 0, ctzn_id: '', sprt_usr_nm: '' },
      ...{ svm_id: 501, wrd_id: 1, wrd_nu: '' },
    });
    expect(JSON.parse(JSON.stringify(body))).not.toHaveProperty('sprt_usr_id');
  });

  it('sends nothing when the assignee cannot be loaded', async () => {
    await open(WORK, OWN);
    await replyTo('open/wards', [], 'GET');
    for (const times of [1, 2]) {
      if (times > 1) find('Submit').click();
      else type('Describe', 'Meals late');
      (await until(() => requestOf('support/employee', 'POST'))).error();
      await settle();
    }
    await until(() =>
      expect(document.querySelector('ion-toast')?.message).toContain('Nothing was sent. Who receives'),
    );
    expect(requestsOf(TICKET)).toEqual([]);
    expect(screen.nativeElement.textContent).not.toContain('Admin');
  });

  it('does not link the ticket to the found citizen when the phone number was changed after the search', async () => {
    await open(CATEGORY, OWN);
    await replyTo('open/wards', [], 'GET');
    await replyTo('support/employee', [ASSIGNEE]);
    type('Phone No', '+91 90000 00110');
    screen.nativeElement.querySelector('.phone ion-button').click();
    const padma = { ctzn_id: 3001, ctzn_nm: 'Padma', addr_tx: 'Old Mill Lane' };
    expect(await replyTo('admin/web/customer/search', [padma])).toEqual({ ctzn_ph: '9000000110' });
    type('Address', '14-2, Weavers Street');
    type('Phone No', '9000000111');
    expect(await submit()).toMatchObject({ ctzn_id: '', ctzn_ph: '9000000111' });
    screen.nativeElement.querySelector('.phone ion-button').click();
    await replyTo('admin/web/customer/search', {});
    expect([find('Name').value, find('Address').value]).toEqual(['', '14-2, Weavers Street']);
  });

  it('sends nothing when the description is empty', async () => {
    await open(WORK, OWN);
    type('Describe', '  ');
    find('Submit').click();
    await until(() =>
      expect(screen.nativeElement.textContent).toContain('Please describe it or add a photo'),
    );
    expect(requestsOf(TICKET)).toEqual([]);
  });

  it('sends the location where the user started the draft', async () => {
    const store = TestBed.inject(KeyValueStore);
    await store.clear();
    await open(WORK, OWN);
    type('Describe', 'Meals late');
    await until(async () => expect(await TestBed.inject(Drafts).readPartNames()).toHaveLength(3));
    screen.destroy();
    requestsOf(/employee|wards/);

    await open(WORK, OWN, { lat: 17.9 });
    await replyTo('open/wards', [], 'GET');
    await replyTo('support/employee', [ASSIGNEE]);
    await until(() => expect(find('Describe').value).toBe('Meals late'));
    expect(await submit()).toMatchObject({ lat: 16.5 });
  });

  it('sends nothing until a secretariat is selected', async () => {
    await open(WORK, OWN);
    await replyTo('support/employee', [ASSIGNEE]);
    type('Describe', 'Meals late');
    await replyTo('open/wards', [{ wrd_id: 13, wrd_nm: 'Ward 3' }], 'GET');
    await choose('Select Ward', 13);
    await replyTo('open/ward/sachivalayams/13', [LAKE, HILL]);
    find('Submit').click();
    await until(() => expect(screen.nativeElement.textContent).toContain('Please select the Sachivalayam'));
    await choose('Select Sachivalayam', 504);
    await replyTo('support/employee', [ASSIGNEE]);
    expect(await submit()).toMatchObject({ wrd_id: 13, svm_id: 504 });
  });

  it('sends the secretariat that a district user has selected', async () => {
    await open(WORK, { svm_id: '503,504' }, { hrchy_id: 3 });
    await replyTo('open/wards', [{ wrd_id: 13, wrd_nm: 'Ward 3' }], 'GET');
    expect(await replyTo('open/svmLst', [LAKE, { ...HILL, svm_qdrn_cd: undefined }])).toBe('503,504');
    type('Describe', 'Meals late');
    await choose('Select Sachivalayam', 503);
    await until(() => requestOf('support/employee', 'POST'));
    await choose('Select Sachivalayam', 504);
    expect(await submit()).toMatchObject({ svm_id: 504, wrd_id: 1, sprt_usr_nm: '' });
  });
});
