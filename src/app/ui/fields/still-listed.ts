import type { ValidationError } from '@angular/forms/signals';
import { Loaded } from '@app/providers/loaded';
import { sameId } from '@app/providers/same';
import { Option, faultOf } from './fields';

/**
 * A validator for a choice outside `<app-fields>`: `validate(path.reason, stillListed(reasons, () => 7))`. Reports a
 * choice that is no longer in the list. The form's initial value is accepted in any case.
 */
export const stillListed =
  (list: Loaded<readonly Option[]>, initialValue: () => unknown) =>
  ({ value }: { value: () => unknown }): ValidationError | undefined => {
    if (list.state() !== 'ready' || sameId(value(), initialValue())) return undefined;
    const message = faultOf({ key: '', label: '', kind: 'choice', options: list.value() }, value());
    return message ? { kind: 'fault', message } : undefined;
  };
