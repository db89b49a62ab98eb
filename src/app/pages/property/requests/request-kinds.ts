import type { Values } from '@app/providers/records/changes';
import { isSet, sameId, textOf } from '@app/providers/same';
import type { SavableForm, RecordForm } from '@app/town/record-form/record-form';
import type { Field } from '@app/ui/fields/fields';
import type { PropertyRequest } from './requests.records';

/** A kind of request: about properties without a tax assessment, or with one that is too low. */
export interface RequestKind {
  title: string;
  /** returns the text for a request in the list */
  name: (request: PropertyRequest) => string;
  /** heading of the form for a new request */
  add: string;
  /** routes that list, add and close requests */
  requests: string;
  raise: string;
  close: string;
  /** whether the property is assessed: then the form asks for its number and a reason */
  isAssessed?: boolean;
  /** fields of the form that closes a request */
  closing: readonly Field[];
  texts: { created: string; notCreated: string; closed: string; notClosed: string };
}

const CLOSE = 'Close This Case';
const REMARKS: Field = {
  key: 'clse_nte_tx',
  label: 'Close Remarks',
  kind: 'lines',
};

export const UNASSESSED: RequestKind = {
  title: 'Un-Assessed',
  name: ({ svm_id, asmnt_chnge_ky }) => `${svm_id ?? ''}${asmnt_chnge_ky}`,
  add: 'Add UnAssessed Property',
  requests: '/ulberp/un-assesed/requests',
  raise: 'ulberp/un-assesed/requests',
  close: '/ulberp/un-assesed/requests/close',
  closing: [
    {
      key: 'asmnt_id',
      label: 'Assessment Number',
      heading: CLOSE,
      required: 'Enter the assessment number',
    },
    REMARKS,
  ],
  texts: {
    created: 'New Unassessed Created',
    notCreated: 'Failed to create ticket in Unassessed property. Please contact the administrator.',
    closed: 'UnAssessed Issue Closed Successfully.',
    notClosed: 'Failed to close ticket in Unassessed property. Please contact the administrator.',
  },
};

export const UNDERASSESSED: RequestKind = {
  title: 'Under-Assessed',
  name: ({ asmnt_id, ownr_nm, adrs_tx }) =>
    `${asmnt_id || ['–', ownr_nm || adrs_tx].filter(Boolean).join(' ')}`,
  add: 'Add Under Assessed Property',
  requests: '/ulberp/under-assesed/requests',
  raise: 'ulberp/under-assesed/requests',
  close: '/ulberp/under-assesed/requests/close',
  isAssessed: true,
  closing: [{ ...REMARKS, heading: CLOSE, required: 'Enter the remarks' }],
  texts: {
    created: 'New underAssessed Created',
    notCreated: 'Failed to create ticket in Under Assessed. Please contact the administrator.',
    closed: 'underAssessed Issue Closed Successfully.',
    notClosed: 'Failed to close ticket in Under Assessed. Please contact the administrator.',
  },
};

const yesNo = (mark: unknown) => (isSet(mark) ? 'Yes' : 'No');

const CLOSED = 'Closed';
export const asClosed = (request: PropertyRequest) => ({ ...request, undr_asmnt_sts_nm: CLOSED });
const isClosed = ({ undr_asmnt_sts_nm }: PropertyRequest) => /^closed$/i.test(undr_asmnt_sts_nm ?? '');

/** Returns the form that shows a request, and can close it if it is still open. */
export const closing = (kind: RequestKind, request: PropertyRequest): SavableForm => ({
  ...formOf(kind, request),
  reread: async (reader, sent) => {
    const isIt = (it: PropertyRequest) => sameId(it.asmnt_chnge_ky, request.asmnt_chnge_ky);
    const found = await reader.row(kind.requests, isIt);
    if (found === undefined) return undefined;
    // If the server no longer lists a request, it was closed.
    const now = found ?? asClosed(request);
    return {
      ...formOf(kind, now),
      ...(sent && { storedValues: statusAfter(request, now) }),
      whyReadOnly: isClosed(now) ? 'This request is already closed. Nothing was sent this time.' : undefined,
    };
  },
});

function statusAfter(before: PropertyRequest, now: PropertyRequest): Values {
  if (isClosed(now)) return { undr_asmnt_sts_nm: CLOSED };
  const { undr_asmnt_sts_nm } = now;
  return undr_asmnt_sts_nm && undr_asmnt_sts_nm === before.undr_asmnt_sts_nm ? { undr_asmnt_sts_nm } : {};
}

function formOf(kind: RequestKind, request: PropertyRequest): RecordForm {
  const { asmnt_chnge_ky, asmnt_id, undr_asmnt_sts_nm } = request;
  return {
    name: `close ${kind.title} ${asmnt_chnge_ky}`,
    heading: 'Assesment Details',
    about: () => [
      ...(asmnt_id ? [['Assessment Number', asmnt_id] as const] : []),
      ['Owner Name', request.ownr_nm],
      ['Owner Phone', request.ownr_ph],
      ['Sachivalayam', request.svm_nm],
      ...(kind.isAssessed ? [['Reason', request.undr_asmnt_rsn_nm] as const] : []),
      ['Locality', request.lcltry_nm],
      ['Address', request.adrs_tx],
      ['Is Apartment ?', yesNo(request.aprt_in)],
      ['No.of Floors', request.bldnm_flr_ct],
      ['Is Initated by Owner ?', yesNo(request.ctzn_intd_in)],
      ['Remarks', request.opn_nte_tx],
    ],
    ...(isClosed(request)
      ? { note: 'This request is closed.' }
      : { fields: kind.closing, submitLabel: 'Save' }),
    storedValues: { undr_asmnt_sts_nm },
    action: { confirmLabel: 'Close it', newValues: { undr_asmnt_sts_nm: CLOSED } },
    request: ({ asmnt_id: typed, clse_nte_tx }) => [
      kind.close,
      { asmnt_id: typed === undefined ? asmnt_id : textOf(typed), clse_nte_tx, asmnt_chnge_ky },
    ],
    texts: {
      noReplyData: kind.texts.notClosed,
      done: kind.texts.closed,
      failed: kind.texts.notClosed,
      doneMs: 5000,
      textsByStatus: { 700: ['Assesmant Number Not matched with Vorsk ERP', 8000] },
      ms: 3000,
    },
  };
}
