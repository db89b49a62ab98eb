import type { ValidationError } from '@angular/forms/signals';
import { Loaded } from '@app/providers/loaded';
import { sameId } from '@app/providers/same';
import { Option, faultOf } from './fields';

/**
 * Validates that the chosen option is still in the list, but always accepts the initial value:
 * `validate(path.reason, stillListed(reasons, () => ticket.reason))`.
 */
export const stillListed =
  (list: Loaded<readonly Option[]>, initialValue: () => unknown) =>
  ({ value }: { value: () => unknown }): ValidationError | undefined => {
    if (list.state() !== 'ready' || sameId(value(), initialValue())) return undefined;
    const message = faultOf({ key: '', label: '', kind: 'choice', options: list.value() }, value());
    return message ? { kind: 'fault', message } : undefined;
  };
