import { TestBed } from '@angular/core/testing';
import { requestOf, tap, typeInto, until } from '@testing/server';
import { Values } from '@app/ui/fields/fields';
import { OwnersComponent } from './owners.component';
import { EMPTY_OWNER, FormOwner, aadhaarNumberOf, createAadhaarValues, ownersIn } from './owners';

it('OwnersComponent shows an error when a new or changed owner has the Aadhaar number of another one', () => {
  const number = { ...EMPTY_OWNER, aadhaar_nu: '000000000000', ownr_nm: 'Sita', ph_nu: '9000010001' };
  const fixture = TestBed.createComponent(OwnersComponent);
  const other = { ...number, aadhaar_nu: '111111111111' };
  const stored = { 'owner new0': number, 'owner new1': number, 'owner 3': other };
  for (const [key, value] of Object.entries({ storedRecord: stored, record: stored }))
    fixture.componentRef.setInput(key, value);
  fixture.detectChanges();
  const text = () => (fixture.nativeElement as HTMLElement).textContent;
  expect(text()).not.toContain('Another owner here has this number.');
  for (const key of ['owner new17', 'owner 3']) {
    fixture.componentRef.setInput('record', { ...stored, [key]: number });
    fixture.detectChanges();
    expect(text(), key).toContain('Another owner here has this number.');
  }
});

const open = (record: Values, storedRecord: Values = {}) => {
  const fixture = TestBed.createComponent(OwnersComponent);
  for (const [key, value] of Object.entries({ record, storedRecord }))
    fixture.componentRef.setInput(key, value);
  fixture.autoDetectChanges();
  const host = fixture.nativeElement as HTMLElement;
  const type = async (text: string) => {
    const field = host.querySelector('input')!;
    typeInto(field, text);
    await fixture.whenStable();
  };
  const press = (name: string) =>
    tap(() => [...host.querySelectorAll('ion-button')].find((it) => it.textContent.trim() === name)!);
  const search = async (number: string, data: object | null) => {
    await type(number);
    await press('Fetch');
    await until(() => requestOf(`citizens/aadhaar/${number}`).flush({ status: 200, data }));
  };
  const owner = () => ownersIn(fixture.componentInstance.record())[0][1];
  return { type, press, search, owner, host, isComplete: () => fixture.componentInstance.complete() };
};
const MEENA = { ownr_id: 17, name: 'Meena', phone: '9000000011' };

describe('OwnersComponent after "Fetch" by Aadhaar number', () => {
  it('clears the id of a new owner when the next number is unknown', async () => {
    const { search, owner } = open({});
    await search('999900001111', MEENA);
    await until(() => expect(owner()).toMatchObject({ ownr_id: 17, ownr_nm: 'Meena' }));
    await search('999900002222', null);
    expect(owner()).toMatchObject({ ownr_id: '', ownr_nm: '', ph_nu: '' });
    expect(aadhaarNumberOf(owner())).toBe('999900002222');
  });

  it('keeps the id of a stored owner', async () => {
    const { search, owner } = open({ 'owner 9': { ...EMPTY_OWNER, ownr_id: 9, ownr_nm: 'Sita' } });
    await search('999900001111', MEENA);
    await until(() => expect(owner()).toMatchObject({ ownr_id: 9, ownr_nm: 'Meena' }));
  });
});

describe('OwnersComponent with an owner from a draft, whose Aadhaar number is missing', () => {
  const [NUMBER, OTHER, OLD] = ['999900001111', '999900002222', '999900003333'];
  const { aadhaar_nu } = createAadhaarValues(NUMBER);
  const draft: FormOwner = {
    ...{ ownr_id: 17, aadhaar_nu, ownr_nm: 'Meena Rao', ph_nu: '9000000012' },
    ownerFieldsEnabled: false,
  };

  it.each([
    ['the corrected name when the same number is entered', NUMBER, undefined, 'Meena Rao', 17],
    ['the name on record when the same number is fetched', NUMBER, MEENA, 'Meena', 17],
    ["another person's name when their number is fetched", OTHER, { ...MEENA, ownr_id: 18 }, 'Meena', 18],
    ['no name when nobody has the fetched number', OTHER, null, '', ''],
  ])('shows %s', async (_, number, found, ownr_nm, ownr_id) => {
    const { type, search, owner, isComplete } = open({ 'owner new5': draft });
    for (const wrong of ['9', '', OLD]) {
      await type(wrong);
      expect(isComplete(), wrong).toBe(false);
    }
    await type(number);
    expect(isComplete(), 'before the search').toBe(number === NUMBER);
    if (found !== undefined) await search(number, found);
    await until(() => expect(owner()).toMatchObject({ ownr_nm, ownr_id, ownerFieldsEnabled: true }));
    expect(aadhaarNumberOf(owner())).toBe(number);
  });

  it('accepts the owner after "Go on without it"', async () => {
    const { press, owner, isComplete } = open({ 'owner new5': draft });
    await press('Go on without it');
    await until(() => expect(isComplete()).toBe(true));
    expect([aadhaarNumberOf(owner()), owner().ownr_id, owner().ownr_nm]).toEqual(['', '', 'Meena Rao']);
  });

  it('shows no error about a repeated number when another owner has a half-typed number, too', () => {
    const halfTyped = { ...EMPTY_OWNER, aadhaar_nu: '#' };
    const { host } = open({ 'owner new5': halfTyped, 'owner new6': halfTyped });
    expect(host.textContent).not.toContain('Another owner here has this number.');
  });

  const stored = { ...draft, ...createAadhaarValues(OLD), ownr_nm: 'Sita', ownerFieldsEnabled: true };

  it('stays incomplete until the user enters the corrected number again', async () => {
    const { type, search, owner, host, isComplete } = open({ 'owner 17': draft }, { 'owner 17': stored });
    for (const text of ['', '9', '', '99990000111']) {
      await type(text);
      expect(isComplete(), text).toBe(false);
    }
    await type(NUMBER);
    expect([isComplete(), aadhaarNumberOf(owner()), owner().ownr_nm]).toEqual([true, NUMBER, 'Meena Rao']);
    expect(host.textContent).not.toContain('Leave it as it was');
    await search(NUMBER, MEENA);
    await until(() => expect(owner()).toMatchObject({ ownr_nm: 'Meena', ph_nu: '9000000011' }));
  });

  it.each([
    ['corrected', undefined, 'Sita', 'Meena Rao'],
    ['fetched with another number', ['Meena Rao 9000000012'], 'Sita', ''],
    ['removed', undefined, 'Sita', '', EMPTY_OWNER],
  ])(
    'restores the stored owner after "Leave it as it was" when the name was %s',
    async (_, found, withOld, withOther, typed = draft) => {
      const restart = () => open({ 'owner 17': { ...typed, found } }, { 'owner 17': stored });
      const { press, owner, isComplete } = restart();
      await press('Leave it as it was');
      await until(() => expect(isComplete()).toBe(true));
      expect([aadhaarNumberOf(owner()), owner().ownr_nm]).toEqual([OLD, withOld]);
      const again = restart();
      await again.type(OTHER);
      expect([aadhaarNumberOf(again.owner()), again.owner().ownr_nm]).toEqual([OTHER, withOther]);
    },
  );

  it('keeps the corrected name after "Leave it as it was" when no number was stored', async () => {
    const { press, owner } = open(
      { 'owner 17': draft },
      { 'owner 17': { ...stored, ...createAadhaarValues('') } },
    );
    await press('Leave it as it was');
    await until(() => expect([aadhaarNumberOf(owner()), owner().ownr_nm]).toEqual(['', 'Meena Rao']));
  });
});
