import { TestBed } from '@angular/core/testing';
import { SCREEN_ROUTE } from '@testing/screen';
import { tapAlertButton, expectNoRequests, requestOf, settle, tap, typeInto, until } from '@testing/server';
import { Screens } from '@app/providers/screens/screens';
import { Values } from '@app/ui/fields/fields';
import { RecordForm } from './record-form';
import { RecordFormComponent } from './record-form.component';

const TANK = { id: 7, name: 'Oak', litres: 500 };

/** Opens a tank's form, changes the name and taps "Save". `now`: what the server has stored by then. */
async function rename(now: Values | null | undefined) {
  const form = (record: Values): RecordForm => ({
    name: 'tank 7',
    heading: 'Edit',
    submitLabel: 'Save',
    record,
    fields: [
      { key: 'name', label: 'Name' },
      { key: 'litres', label: 'Litres', kind: 'number' },
    ],
    request: (tank) => ['tank', tank],
    texts: { done: 'Saved' },
  });
  TestBed.configureTestingModule({ providers: [SCREEN_ROUTE] });
  const screen = TestBed.createComponent(RecordFormComponent);
  let reads = 0;
  const reread = async () => {
    reads++;
    return now && form(now);
  };
  screen.componentRef.setInput('form', { ...form(TANK), reread });
  screen.componentRef.setInput('back', '/tanks');
  screen.autoDetectChanges();
  const host = screen.nativeElement as HTMLElement;
  const name = await until(() => {
    const field = host.querySelector('input')!;
    expect(field.value).toBe('Oak');
    return field;
  });
  typeInto(name, 'Elm');
  const save = () => tap(() => host.querySelector<HTMLElement>('ion-footer ion-button'));
  await save();
  return { save, reads: () => reads };
}

describe('changing a record in RecordFormComponent', () => {
  it('keeps a value that a colleague has changed meanwhile', async () => {
    await rename({ ...TANK, litres: 800 });
    const sent = await until(() => requestOf('tank', 'POST'));
    expect(sent.data).toEqual({ id: 7, name: 'Elm', litres: 800 });
  });

  it.each<[string, Values]>([
    ['null for an unchanged value that is null on the server', { ...TANK, litres: null }],
    ['only the keys that the record has on the server', { id: 7, name: 'Oak' }],
  ])('sends %s', async (_, now) => {
    await rename(now);
    const sent = await until(() => requestOf('tank', 'POST'));
    expect(sent.data).toEqual({ ...now, name: 'Elm' });
  });

  it('sends the user\'s value after "Save mine" when a colleague has changed the same value', async () => {
    await rename({ ...TANK, name: 'Ash' });
    await until(() =>
      expect(document.querySelector('ion-alert')?.message).toBe('Theirs: Name: Ash\n\nYours: Name: Elm'),
    );
    await tapAlertButton('Save mine');
    const sent = await until(() => requestOf('tank', 'POST'));
    expect(sent.data).toEqual({ ...TANK, name: 'Elm' });
  });

  it('closes without a request after "Keep theirs" when nothing else has changed', async () => {
    await rename({ ...TANK, name: 'Ash' });
    const left = vi.spyOn(TestBed.inject(Screens), 'navigateBack').mockResolvedValue(true);
    await tapAlertButton('Keep theirs');
    await until(() => expect(left).toHaveBeenCalledWith('/tanks'));
    expectNoRequests();
  });

  it('ignores a second tap on "Save"', async () => {
    const { save, reads } = await rename(TANK);
    await save();
    const [sent] = [await until(() => requestOf('tank', 'POST'))];
    sent.flush({ status: 200 });
    await until(() => expect(document.querySelector('ion-toast')?.message).toBe('Saved'));
    await save();
    await settle();
    expect(reads()).toBe(1);
  });

  it.each([
    ['cannot be reread', undefined, /^Not sent: the server did not answer/],
    ['was deleted', null, /already deleted/],
  ])('sends nothing when the record %s', async (_, now, said) => {
    await rename(now);
    await until(() => expect(document.querySelector('ion-toast')?.message).toMatch(said));
    expectNoRequests();
  });
});
