import type { ValidationError } from '@angular/forms/signals';
import { Loadable } from '@app/providers/loadable';
import { sameId } from '@app/providers/compare';
import { Option, errorOf } from './fields';

/**
 * Validates that the selected option is still in the list, but always accepts the initial value:
 * `validate(path.reason, createListedOptionValidator(reasons, () => ticket.reason))`.
 */
export const createListedOptionValidator =
  (list: Loadable<readonly Option[]>, initialValue: () => unknown) =>
  ({ value }: { value: () => unknown }): ValidationError | undefined => {
    if (list.state() !== 'ready' || sameId(value(), initialValue())) return undefined;
    const message = errorOf({ key: '', label: '', kind: 'choice', options: list.value() }, value());
    return message ? { kind: 'invalid', message } : undefined;
  };
