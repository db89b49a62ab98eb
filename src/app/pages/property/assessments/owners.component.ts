import { Component, computed, inject, input, model, signal, viewChildren } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { Messages } from '@app/providers/messages';
import { checksumOf } from '@app/providers/aadhaar';
import { pick } from '@app/providers/records/changes';
import { route } from '@app/providers/api-service/route';
import { BLOCKS } from '@app/ui/blocks';
import { Values } from '@app/ui/fields/fields';
import { TextFieldComponent } from '@app/ui/text-field/text-field.component';
import { PHONE } from '@app/ui/text-field/typed';
import { Id } from './assessments.records';
import {
  NO_OWNER,
  NUMBER,
  OwnerTyped,
  haveSameNumber,
  isNew,
  keyOf,
  newKey,
  numberOf,
  numbered,
  ownersIn,
  without,
} from './owners';

const FETCH_FIRST = 'Fetch the owner by the Aadhaar number first.';
const NOT_KEPT = "This phone doesn't keep Aadhaar numbers. Enter it again.";
const CHANGED = "This number has changed. This phone doesn't keep it: enter it again, or leave it as it was.";
const UNKNOWN = 'No owner details found with this Aadhaar number. Please enter details manually.';
const REPEATED = 'Another owner here has this number.';
const NUMBER_FORMAT = /^\d{12}$/;

interface Citizen {
  ownr_id?: Id | null;
  name?: string | null;
  phone?: string | null;
}

function faultsOf(owner: OwnerTyped, { isRepeated, isStored }: { isRepeated: boolean; isStored: boolean }) {
  const { ownr_nm, ph_nu, ownerFieldsEnabled } = owner;
  const number = numberOf(owner);
  const isNumber = !number || NUMBER_FORMAT.test(number);
  const isPhone = PHONE[0].test(ph_nu ?? '');
  const missing = isStored ? CHANGED : number === undefined ? NOT_KEPT : FETCH_FIRST;
  const toDo = ownerFieldsEnabled ? '' : missing;
  return {
    number: !isNumber ? 'Aadhaar number must be 12 digits' : isRepeated ? REPEATED : toDo,
    name: ownr_nm?.trim() ? '' : 'Owner name is required',
    phone: isPhone ? '' : ph_nu ? 'Phone number must be 10 digits' : 'Phone number is required',
  };
}

const errorsOf = (fault: string) => (fault ? [{ kind: 'wrong', message: fault }] : []);

/** The fields for a property's owners. A new owner has to be looked up by Aadhaar number first. */
@Component({
  selector: 'app-owners',
  imports: [BLOCKS],
  template: `
    @for (row of owners(); track row[0]) {
      @let key = row[0];
      @let owner = row[1];
      @let lacksNumber = !owner.ownerFieldsEnabled && (isStored(key) || !!owner.ownr_nm || !!owner.ph_nu);
      @let faults = faultsOf(owner, { isRepeated: isAgain(key, owner), isStored: isStored(key) });
      <section class="app-opened" [attr.aria-label]="'Owner ' + ($index + 1)">
        <header>
          <h3>Owner {{ $index + 1 }}</h3>
          @if (!$first) {
            <ion-button fill="clear" color="danger" (click)="removeOwner(key)">Remove</ion-button>
          }
        </header>
        <app-text-field
          above
          takes="digits"
          label="Aadhaar Number"
          [errors]="errorsOf(faults.number)"
          [touched]="asked() || lacksNumber || !!(owner.aadhaar_nu || numberOf(owner))"
          [value]="numberOf(owner) ?? ''"
          (valueChange)="renumber(key, $event)"
        />
        @if (lacksNumber) {
          <ion-button fill="outline" expand="block" (click)="restoreNumber(key)">
            {{ isStored(key) ? 'Leave it as it was' : 'Go on without it' }}
          </ion-button>
        }
        <ion-button fill="outline" expand="block" (click)="fetchOwnerByAadhaar(key)">Fetch</ion-button>
        @if (owner.ownerFieldsEnabled || lacksNumber) {
          <app-text-field
            above
            required
            label="Owner Name"
            [errors]="errorsOf(faults.name)"
            [touched]="asked()"
            [value]="owner.ownr_nm ?? ''"
            (valueChange)="change(key, { ownr_nm: $event })"
          />
          <app-text-field
            above
            required
            takes="phone"
            label="Phone Number"
            [errors]="isGiven(key, owner) ? [] : errorsOf(faults.phone)"
            [touched]="asked()"
            [value]="owner.ph_nu ?? ''"
            (valueChange)="change(key, { ph_nu: $event })"
          />
        }
      </section>
    }
    <ion-button fill="outline" expand="block" (click)="addOwner()">Add Owner</ion-button>
  `,
  styles: `
    :host {
      display: block;
      padding: 0 16px 8px;
    }
    header {
      display: flex;
      align-items: center;
      justify-content: space-between;
      min-height: 48px;
    }
    h3 {
      margin: 0;
      font-size: 1rem;
    }
    section {
      display: grid;
      gap: 8px;
      padding-bottom: 12px;
    }
  `,
})
export class OwnersComponent {
  private readonly api = inject(Api);
  private readonly messages = inject(Messages);

  /** The property's values, including its owners: see `ownersIn()`. */
  readonly record = model.required<Values>();
  readonly stored = input<Values>({});
  protected readonly owners = computed((): readonly [key: string, owner: OwnerTyped][] => {
    const record = this.record();
    // List the stored owners before the new ones.
    const owners = ownersIn({ ...pick(record, Object.keys(this.stored())), ...record });
    return owners.length ? owners : [[keyOf({}, 0), NO_OWNER]];
  });
  /** Whether all errors are shown, because the user has tried to save. */
  protected readonly asked = signal(false);
  private readonly fields = viewChildren(TextFieldComponent);
  protected readonly faultsOf = faultsOf;
  protected readonly errorsOf = errorsOf;
  protected readonly numberOf = numberOf;
  /** Names and phone numbers that a search has found. */
  private readonly fetched: string[] = [];

  /** Returns whether all fields are valid. If not, focuses the first error. */
  complete(): boolean {
    const wrong = this.fields().find((field) => field.errors().length);
    this.asked.set(!!wrong);
    wrong?.focus();
    return !wrong;
  }

  /** Whether an owner's new Aadhaar number is another owner's. Those on record may be the same. */
  protected isAgain(key: string, owner: OwnerTyped) {
    const stored = this.stored()[key] as OwnerTyped | undefined;
    const isSame = ([other, it]: readonly [string, OwnerTyped]) => other !== key && haveSameNumber(it, owner);
    return stored?.aadhaar_nu !== owner.aadhaar_nu && this.owners().some(isSame);
  }

  protected isStored(key: string) {
    return key in this.stored();
  }

  /** Whether the phone number is from the server, and so accepted even if malformed. */
  protected isGiven(key: string, { ph_nu, found = [] }: OwnerTyped) {
    const stored = this.stored()[key] as OwnerTyped | undefined;
    return !!ph_nu && [stored?.ph_nu, ...found, ...this.fetched].includes(ph_nu);
  }

  private ownerAt(key: string) {
    return this.owners().find((it) => it[0] === key)![1];
  }

  protected change(key: string, part: Partial<OwnerTyped>) {
    this.record.update((record) => ({ ...record, [key]: { ...this.ownerAt(key), ...part } }));
  }

  /** Changes an owner's Aadhaar number, and removes the name and phone found for the old one. */
  protected renumber(key: string, number: string) {
    const { aadhaar_nu, found = [], ownr_id, ownr_nm, ph_nu, ownerFieldsEnabled } = this.ownerAt(key);
    const isSame = aadhaar_nu === checksumOf(number);
    const isFromDraft = !ownerFieldsEnabled && !!(ownr_nm || ph_nu);
    const isEnough = NUMBER_FORMAT.test(number) && (this.isStored(key) || (isFromDraft && isSame));
    // Keep the draft's checksum for now: it shows whether the user enters the same number again.
    if (isFromDraft && !isEnough) return this.change(key, { [NUMBER]: number || undefined });
    const isFound = [...found, ...this.fetched].includes(`${ownr_nm} ${ph_nu}`) || (isNew(key) && !!ownr_id);
    this.change(key, {
      ...numbered(number),
      ownerFieldsEnabled: ownerFieldsEnabled || isEnough,
      ...(isFound && !isSame && { ownr_nm: '', ph_nu: '', ...(isNew(key) && { ownr_id: '' }) }),
    });
  }

  /** Goes back to the number on record. A new owner goes on without one. */
  protected restoreNumber(key: string) {
    const stored = this.stored()[key] as OwnerTyped | undefined;
    const { found, ownr_nm } = this.ownerAt(key);
    // Somebody with another name must not get the old number. Without one, a corrected name can stay.
    const isOther = found || !ownr_nm || (stored?.aadhaar_nu && ownr_nm !== stored.ownr_nm);
    this.change(key, {
      ...(stored && isOther ? { ...stored, found: undefined } : numbered(numberOf(stored ?? NO_OWNER))),
      ...(isNew(key) && { ownr_id: stored?.ownr_id ?? '' }),
      ownerFieldsEnabled: true,
    });
  }

  protected addOwner() {
    this.record.update((record) => ({
      ...record,
      ...Object.fromEntries(this.owners()),
      [newKey(this.stored())]: NO_OWNER,
    }));
  }

  protected removeOwner(key: string) {
    this.record.update((record) => without(record, key));
  }

  protected async fetchOwnerByAadhaar(key: string) {
    const number = numberOf(this.ownerAt(key)) ?? '';
    if (!NUMBER_FORMAT.test(number)) {
      return this.messages.toast('Please enter a valid 12-digit Aadhaar number', 3000);
    }
    const reply = await this.api.reply<Citizen>(route`citizens/aadhaar/${number}`, {
      overlay: true,
      overlayText: 'Processing...',
      failed: 'Error fetching owner details. Please enter details manually.',
    });
    this.change(key, { ownerFieldsEnabled: true });
    this.renumber(key, number);
    if (!reply) return;
    const citizen: Citizen = (reply.status === 200 && reply.data) || {};
    if (!Object.keys(citizen).length) return this.messages.toast(UNKNOWN, 3000);
    this.messages.toast('Owner details fetched successfully', 3000, { outcome: 'success' });
    const [ownr_id, ownr_nm, ph_nu] = [citizen.ownr_id ?? '', citizen.name ?? '', citizen.phone ?? ''];
    const found = [`${ownr_nm} ${ph_nu}`, ph_nu];
    this.fetched.push(...found);
    const stored = this.stored()[key] as OwnerTyped | undefined;
    this.change(key, {
      ownr_nm,
      ph_nu,
      found: stored?.aadhaar_nu === checksumOf(number) ? undefined : found,
      ...(isNew(key) && { ownr_id }),
    });
  }
}
