import { TestBed } from '@angular/core/testing';
import { requestOf, tap, until } from '@testing/server';
import { Values } from '@app/ui/fields/fields';
import { OwnersComponent } from './owners.component';
import { NO_OWNER, ownersIn } from './owners';

it('two owners on record may have the same number, a new one may not', () => {
  const number = { ...NO_OWNER, aadhaar_nu: '000000000000', ownr_nm: 'Sita', ph_nu: '9000010001' };
  const fixture = TestBed.createComponent(OwnersComponent);
  const stored = { 'owner new0': number, 'owner new1': number };
  for (const [key, value] of Object.entries({ stored, record: stored }))
    fixture.componentRef.setInput(key, value);
  fixture.detectChanges();
  const text = () => (fixture.nativeElement as HTMLElement).textContent;
  expect(text()).not.toContain('Another owner here has this number.');
  fixture.componentRef.setInput('record', { ...stored, 'owner new17': number });
  fixture.detectChanges();
  expect(text()).toContain('Another owner here has this number.');
});

describe("an owner's id", () => {
  const open = (record: Values) => {
    const fixture = TestBed.createComponent(OwnersComponent);
    fixture.componentRef.setInput('record', record);
    fixture.autoDetectChanges();
    const host = fixture.nativeElement as HTMLElement;
    const search = async (number: string, data: object | null) => {
      const field = host.querySelector('input')!;
      field.value = number;
      field.dispatchEvent(new Event('input'));
      await tap(() => host.querySelector<HTMLElement>('section > ion-button'));
      await until(() => requestOf(`citizens/aadhaar/${number}`).flush({ status: 200, data }));
    };
    return { search, owner: () => ownersIn(fixture.componentInstance.record())[0][1] };
  };
  const MEENA = { ownr_id: 17, name: 'Meena', phone: '9000000011' };

  it('comes with the person who was found, and goes with them', async () => {
    const { search, owner } = open({});
    await search('999900001111', MEENA);
    await until(() => expect(owner()).toMatchObject({ ownr_id: 17, ownr_nm: 'Meena' }));
    await search('999900002222', null);
    expect(owner()).toMatchObject({ aadhaar_nu: '999900002222', ownr_id: '', ownr_nm: '', ph_nu: '' });
  });

  it('stays with an owner on record', async () => {
    const { search, owner } = open({ 'owner 9': { ...NO_OWNER, ownr_id: 9, ownr_nm: 'Sita' } });
    await search('999900001111', MEENA);
    await until(() => expect(owner()).toMatchObject({ ownr_id: 9, ownr_nm: 'Meena' }));
  });
});
