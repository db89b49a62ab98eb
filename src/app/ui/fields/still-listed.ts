import type { ValidationError } from '@angular/forms/signals';
import { Loaded } from '@app/providers/loaded';
import { sameId } from '@app/providers/same';
import { Option, faultOf } from './fields';

/**
 * A validator for a choice outside `<app-fields>`: `validate(path.reason, stillListed(reasons, () => ticket.reason))`.
 * Reports an error if the chosen option is no longer in the list, unless it is the value that the form started with.
 */
export const stillListed =
  (list: Loaded<readonly Option[]>, initialValue: () => unknown) =>
  ({ value }: { value: () => unknown }): ValidationError | undefined => {
    if (list.state() !== 'ready' || sameId(value(), initialValue())) return undefined;
    const message = faultOf({ key: '', label: '', kind: 'choice', options: list.value() }, value());
    return message ? { kind: 'fault', message } : undefined;
  };
