import type { ValidationError } from '@angular/forms/signals';
import { Loaded } from '@app/providers/loaded';
import { sameId } from '@app/providers/same';
import { Option, faultOf } from './fields';

/**
 * For `validate` where a choice stands alone: what its list has lost is chosen again, unless it is what the form begins
 * with.
 */
export const stillListed =
  (list: Loaded<readonly Option[]>, begins: () => unknown) =>
  ({ value }: { value: () => unknown }): ValidationError | undefined => {
    if (list.state() !== 'ready' || sameId(value(), begins())) return undefined;
    const message = faultOf({ key: '', label: '', kind: 'choice', options: list.value() }, value());
    return message ? { kind: 'fault', message } : undefined;
  };
