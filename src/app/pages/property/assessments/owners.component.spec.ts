import { TestBed } from '@angular/core/testing';
import { requestOf, tap, until } from '@testing/server';
import { Values } from '@app/ui/fields/fields';
import { OwnersComponent } from './owners.component';
import { NO_OWNER, ownersIn } from './owners';

describe("an owner's id", () => {
  const open = (record: Values) => {
    const its = TestBed.createComponent(OwnersComponent);
    its.componentRef.setInput('record', record);
    its.autoDetectChanges();
    const host = its.nativeElement as HTMLElement;
    const search = async (number: string, data: object | null) => {
      const field = host.querySelector('input')!;
      field.value = number;
      field.dispatchEvent(new Event('input'));
      await tap(() => host.querySelector<HTMLElement>('section > ion-button'));
      await until(() => requestOf(`citizens/aadhaar/${number}`).flush({ status: 200, data }));
    };
    return { search, owner: () => ownersIn(its.componentInstance.record())[0][1] };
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
