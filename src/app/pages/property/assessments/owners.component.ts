import { Component, computed, inject, input, model, signal, viewChildren } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { Messages } from '@app/providers/messages';
import { checksumOf } from '@app/providers/aadhaar';
import { pick } from '@app/providers/records/changes';
import { route } from '@app/providers/api-service/route';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { Values } from '@app/ui/fields/fields';
import { TextFieldComponent } from '@app/ui/text-field/text-field.component';
import { PHONE_PATTERN } from '@app/ui/text-field/normalise-input';
import { Id } from './assessments.records';
import {
  EMPTY_OWNER,
  AADHAAR_NUMBER_KEY,
  FormOwner,
  haveSameAadhaarNumber,
  isNewOwner,
  ownerKeyOf,
  createOwnerKey,
  aadhaarNumberOf,
  createAadhaarValues,
  ownersIn,
  omitOwner,
} from './owners';

const FETCH_FIRST_MESSAGE = 'Fetch the owner by the Aadhaar number first.';
const NUMBER_NOT_STORED_MESSAGE = "This phone doesn't keep Aadhaar numbers. Enter it again.";
const AADHAAR_CHANGED_MESSAGE =
  "This number has changed. This phone doesn't keep it: enter it again, or leave it as it was.";
const OWNER_NOT_FOUND_MESSAGE =
  'No owner details found with this Aadhaar number. Please enter details manually.';
const NUMBER_REPEATED_MESSAGE = 'Another owner here has this number.';
const AADHAAR_FORMAT = /^\d{12}$/;

interface Citizen {
  ownr_id?: Id | null;
  name?: string | null;
  phone?: string | null;
}

function validateOwner(
  owner: FormOwner,
  { isRepeated, isStored }: { isRepeated: boolean; isStored: boolean },
) {
  const { ownr_nm, ph_nu, ownerFieldsEnabled } = owner;
  const number = aadhaarNumberOf(owner);
  const isNumber = !number || AADHAAR_FORMAT.test(number);
  const isPhone = PHONE_PATTERN[0].test(ph_nu ?? '');
  const missing = isStored
    ? AADHAAR_CHANGED_MESSAGE
    : number === undefined
      ? NUMBER_NOT_STORED_MESSAGE
      : FETCH_FIRST_MESSAGE;
  const toDo = ownerFieldsEnabled ? '' : missing;
  return {
    number: !isNumber ? 'Aadhaar number must be 12 digits' : isRepeated ? NUMBER_REPEATED_MESSAGE : toDo,
    name: ownr_nm?.trim() ? '' : 'Owner name is required',
    phone: isPhone ? '' : ph_nu ? 'Phone number must be 10 digits' : 'Phone number is required',
  };
}

const toFieldErrors = (fault: string) => (fault ? [{ kind: 'wrong', message: fault }] : []);

/** The fields for a property's owners. A new owner has to be looked up by Aadhaar number first. */
@Component({
  selector: 'app-owners',
  imports: [UI_COMPONENTS],
  template: `
    @for (row of owners(); track row[0]) {
      @let key = row[0];
      @let owner = row[1];
      @let lacksNumber =
        !owner.ownerFieldsEnabled && (isStoredOwner(key) || !!owner.ownr_nm || !!owner.ph_nu);
      @let faults =
        validateOwner(owner, {
          isRepeated: hasRepeatedAadhaarNumber(key, owner),
          isStored: isStoredOwner(key),
        });
      <section class="app-opened" [attr.aria-label]="'Owner ' + ($index + 1)">
        <header>
          <h3>Owner {{ $index + 1 }}</h3>
          @if (!$first) {
            <ion-button fill="clear" color="danger" (click)="removeOwner(key)">Remove</ion-button>
          }
        </header>
        <app-text-field
          labelAbove
          inputKind="digits"
          label="Aadhaar Number"
          [errors]="toFieldErrors(faults.number)"
          [touched]="showsErrors() || lacksNumber || !!(owner.aadhaar_nu || aadhaarNumberOf(owner))"
          [value]="aadhaarNumberOf(owner) ?? ''"
          (valueChange)="changeAadhaarNumber(key, $event)"
        />
        @if (lacksNumber) {
          <ion-button fill="outline" expand="block" (click)="resetAadhaarNumber(key)">
            {{ isStoredOwner(key) ? 'Leave it as it was' : 'Go on without it' }}
          </ion-button>
        }
        <ion-button fill="outline" expand="block" (click)="fetchOwnerByAadhaar(key)">Fetch</ion-button>
        @if (owner.ownerFieldsEnabled || lacksNumber) {
          <app-text-field
            labelAbove
            required
            label="Owner Name"
            [errors]="toFieldErrors(faults.name)"
            [touched]="showsErrors()"
            [value]="owner.ownr_nm ?? ''"
            (valueChange)="updateOwner(key, { ownr_nm: $event })"
          />
          <app-text-field
            labelAbove
            required
            inputKind="phone"
            label="Phone Number"
            [errors]="isPhoneNumberFromServer(key, owner) ? [] : toFieldErrors(faults.phone)"
            [touched]="showsErrors()"
            [value]="owner.ph_nu ?? ''"
            (valueChange)="updateOwner(key, { ph_nu: $event })"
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
  readonly storedRecord = input<Values>({});
  protected readonly owners = computed((): readonly [key: string, owner: FormOwner][] => {
    const record = this.record();
    // List the stored owners before the new ones.
    const owners = ownersIn({ ...pick(record, Object.keys(this.storedRecord())), ...record });
    return owners.length ? owners : [[ownerKeyOf({}, 0), EMPTY_OWNER]];
  });
  /** Whether all errors are shown, because the user has tried to save. */
  protected readonly showsErrors = signal(false);
  private readonly textFields = viewChildren(TextFieldComponent);
  protected readonly validateOwner = validateOwner;
  protected readonly toFieldErrors = toFieldErrors;
  protected readonly aadhaarNumberOf = aadhaarNumberOf;
  /** Names and phone numbers that a search has found. */
  private readonly fetchedNamesAndPhones: string[] = [];

  /** Returns whether all fields are valid. If not, focuses the first error. */
  complete(): boolean {
    const wrong = this.textFields().find((field) => field.errors().length);
    this.showsErrors.set(!!wrong);
    wrong?.focus();
    return !wrong;
  }

  /** Whether an owner's new Aadhaar number is another owner's. Those on record may be the same. */
  protected hasRepeatedAadhaarNumber(key: string, owner: FormOwner) {
    const stored = this.storedRecord()[key] as FormOwner | undefined;
    const isSame = ([other, it]: readonly [string, FormOwner]) =>
      other !== key && haveSameAadhaarNumber(it, owner);
    return stored?.aadhaar_nu !== owner.aadhaar_nu && this.owners().some(isSame);
  }

  protected isStoredOwner(key: string) {
    return key in this.storedRecord();
  }

  /** Whether the phone number is from the server, and so accepted even if malformed. */
  protected isPhoneNumberFromServer(key: string, { ph_nu, found = [] }: FormOwner) {
    const stored = this.storedRecord()[key] as FormOwner | undefined;
    return !!ph_nu && [stored?.ph_nu, ...found, ...this.fetchedNamesAndPhones].includes(ph_nu);
  }

  private findOwner(key: string) {
    return this.owners().find((it) => it[0] === key)![1];
  }

  protected updateOwner(key: string, changes: Partial<FormOwner>) {
    this.record.update((record) => ({ ...record, [key]: { ...this.findOwner(key), ...changes } }));
  }

  /** Changes an owner's Aadhaar number, and removes the name and phone found for the old one. */
  protected changeAadhaarNumber(key: string, number: string) {
    const { aadhaar_nu, found = [], ownr_id, ownr_nm, ph_nu, ownerFieldsEnabled } = this.findOwner(key);
    const isSame = aadhaar_nu === checksumOf(number);
    const isFromDraft = !ownerFieldsEnabled && !!(ownr_nm || ph_nu);
    const isEnough = AADHAAR_FORMAT.test(number) && (this.isStoredOwner(key) || (isFromDraft && isSame));
    // Keep the draft's checksum for now: it shows whether the user enters the same number again.
    if (isFromDraft && !isEnough) return this.updateOwner(key, { [AADHAAR_NUMBER_KEY]: number || undefined });
    const isFound =
      [...found, ...this.fetchedNamesAndPhones].includes(`${ownr_nm} ${ph_nu}`) ||
      (isNewOwner(key) && !!ownr_id);
    this.updateOwner(key, {
      ...createAadhaarValues(number),
      ownerFieldsEnabled: ownerFieldsEnabled || isEnough,
      ...(isFound && !isSame && { ownr_nm: '', ph_nu: '', ...(isNewOwner(key) && { ownr_id: '' }) }),
    });
  }

  /** Goes back to the number on record. A new owner goes on without one. */
  protected resetAadhaarNumber(key: string) {
    const stored = this.storedRecord()[key] as FormOwner | undefined;
    const { found, ownr_nm } = this.findOwner(key);
    // Somebody with another name must not get the old number. Without one, a corrected name can stay.
    const isOther = found || !ownr_nm || (stored?.aadhaar_nu && ownr_nm !== stored.ownr_nm);
    this.updateOwner(key, {
      ...(stored && isOther
        ? { ...stored, found: undefined }
        : createAadhaarValues(aadhaarNumberOf(stored ?? EMPTY_OWNER))),
      ...(isNewOwner(key) && { ownr_id: stored?.ownr_id ?? '' }),
      ownerFieldsEnabled: true,
    });
  }

  protected addOwner() {
    this.record.update((record) => ({
      ...record,
      ...Object.fromEntries(this.owners()),
      [createOwnerKey(this.storedRecord())]: EMPTY_OWNER,
    }));
  }

  protected removeOwner(key: string) {
    this.record.update((record) => omitOwner(record, key));
  }

  protected async fetchOwnerByAadhaar(key: string) {
    const number = aadhaarNumberOf(this.findOwner(key)) ?? '';
    if (!AADHAAR_FORMAT.test(number)) {
      return this.messages.toast('Please enter a valid 12-digit Aadhaar number', 3000);
    }
    const reply = await this.api.getReply<Citizen>(route`citizens/aadhaar/${number}`, {
      overlay: true,
      overlayText: 'Processing...',
      failed: 'Error fetching owner details. Please enter details manually.',
    });
    this.updateOwner(key, { ownerFieldsEnabled: true });
    this.changeAadhaarNumber(key, number);
    if (!reply) return;
    const citizen: Citizen = (reply.status === 200 && reply.data) || {};
    if (!Object.keys(citizen).length) return this.messages.toast(OWNER_NOT_FOUND_MESSAGE, 3000);
    this.messages.toast('Owner details fetched successfully', 3000, { outcome: 'success' });
    const [ownr_id, ownr_nm, ph_nu] = [citizen.ownr_id ?? '', citizen.name ?? '', citizen.phone ?? ''];
    const found = [`${ownr_nm} ${ph_nu}`, ph_nu];
    this.fetchedNamesAndPhones.push(...found);
    const stored = this.storedRecord()[key] as FormOwner | undefined;
    this.updateOwner(key, {
      ownr_nm,
      ph_nu,
      found: stored?.aadhaar_nu === checksumOf(number) ? undefined : found,
      ...(isNewOwner(key) && { ownr_id }),
    });
  }
}
