import { Signal, inject } from '@angular/core';
import { Looks } from '@app/providers/api-service/looks';
import type { Owner } from '@app/providers/api-service/svm-in-use';
import { Colleagues } from '@app/providers/forms/colleagues';
import { valuesIn } from '@app/providers/forms/form-parts';
import type { Form } from '@app/providers/forms/outbox';
import { Found, Look, Sent } from '@app/providers/forms/sent';
import { namesAny, sameValue } from '@app/providers/same';
import { Choices, Values, rowsOf } from '@app/ui/fields/fields';
import { OpenForm, RecordForm, slotsOf } from './record-form';

/** Brings what the user has entered together with what the server has by now. */
export class Agreement {
  private readonly colleagues = inject(Colleagues);
  private readonly looks = inject(Looks);

  constructor(
    private readonly form: Signal<OpenForm>,
    private readonly record: Signal<Values>,
    private readonly choices: () => Choices,
    private readonly owner: Signal<Owner>,
  ) {}

  /** How the form finds out whether it has arrived: as a row of its list, or in the record that it changes. */
  look(): Look | undefined {
    const { anew, listed, look } = this.form();
    if (look) return look(this.looks);
    if (anew) return { find: async (sent) => isChanged(sent, await anew()) };
    return listed && this.looks.forNew(() => listed(this.owner()));
  }

  /**
   * The user's changes over the record as the server has it by now, with the form for that. Undefined when it isn't
   * known, or the user doesn't want to go on. `sent`: what went out before without a reply.
   */
  async overNow(entered: Values, sent: Values | undefined, from: Form, leave: (theirs: Values) => unknown) {
    const form = this.form();
    if (!form.anew) return { form, record: entered };
    let now: RecordForm | null | undefined;
    const record = await this.colleagues.overNow({
      entered,
      read: async () => (now = await form.anew!(sent)) && (now.record ?? {}),
      said: (keys, theirs) => this.said(keys, theirs),
      from,
      leave,
    });
    // What was typed in fields that no longer belong to it.
    const gone = Object.keys(this.record()).filter((key) => !(key in entered));
    return (
      record && {
        form: { ...form, ...now! },
        record: { ...record, ...Object.fromEntries(gone.map((key) => [key, undefined])) },
      }
    );
  }

  /** Values of a record by their names. */
  private said(keys: readonly string[], record: Values): string {
    const { fields = [], photos, places = [] } = this.form();
    const rows = rowsOf(
      fields.filter(({ key }) => keys.includes(key)),
      record,
      this.choices(),
    ).map(([label, value]) => `${label}: ${value ?? '–'}`);
    const others = [
      ...slotsOf(this.form())
        .filter(({ photo }) => keys.includes(photo))
        .map(({ caption }) => caption),
      ...places.filter(({ lat, lng }) => keys.includes(lat) || keys.includes(lng)).map(({ name }) => name),
      ...(photos && 'limit' in photos && keys.includes(photos.photos) ? [photos.label] : []),
    ];
    return [...new Set([...rows, ...others])].join(', ');
  }
}

function isChanged({ typed, photos }: Sent, now: RecordForm | null | undefined): Found {
  if (!now) return undefined;
  const record = now.record ?? {};
  const changes = Object.entries(valuesIn(typed ?? {}));
  // Of a photo that travels inside the record nothing can be told.
  if (!changes.length && !photos.length) return undefined;
  const isThere =
    changes.every(([key, value]) => sameValue(record[key], value)) &&
    photos.every((url) => namesAny(record, [url]));
  return isThere && { data: {} };
}
