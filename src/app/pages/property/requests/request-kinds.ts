import type { Values } from '@app/providers/records/changes';
import { isFlagSet, sameId, toComparableText } from '@app/providers/compare';
import type { SavableForm, RecordForm } from '@app/town/record-form/record-form';
import type { Field } from '@app/ui/fields/fields';
import type { PropertyRequest } from './requests.records';

/** A kind of request: about properties without a tax assessment, or with one that is too low. */
export interface RequestKind {
  title: string;
  /** returns the text for a request in the list */
  nameOf: (request: PropertyRequest) => string;
  /** heading of the form for a new request */
  addHeading: string;
  /** routes that list, add and close requests */
  listRoute: string;
  addRoute: string;
  closeRoute: string;
  /** whether the property is assessed: then the form asks for its number and a reason */
  isAssessed?: boolean;
  /** fields of the form that closes a request */
  closingFields: readonly Field[];
  texts: {
    createdMessage: string;
    notCreatedMessage: string;
    closedMessage: string;
    notClosedMessage: string;
  };
}

const CLOSE_HEADING = 'Close This Case';
const REMARKS_FIELD: Field = {
  key: 'clse_nte_tx',
  label: 'Close Remarks',
  kind: 'lines',
};

export const UNASSESSED: RequestKind = {
  title: 'Un-Assessed',
  nameOf: ({ svm_id, asmnt_chnge_ky }) => `${svm_id ?? ''}${asmnt_chnge_ky}`,
  addHeading: 'Add UnAssessed Property',
  listRoute: '/ulberp/un-assesed/requests',
  addRoute: 'ulberp/un-assesed/requests',
  closeRoute: '/ulberp/un-assesed/requests/close',
  closingFields: [
    {
      key: 'asmnt_id',
      label: 'Assessment Number',
      heading: CLOSE_HEADING,
      required: 'Enter the assessment number',
    },
    REMARKS_FIELD,
  ],
  texts: {
    createdMessage: 'New Unassessed Created',
    notCreatedMessage: 'Failed to create ticket in Unassessed property. Please contact the administrator.',
    closedMessage: 'UnAssessed Issue Closed Successfully.',
    notClosedMessage: 'Failed to close ticket in Unassessed property. Please contact the administrator.',
  },
};

export const UNDERASSESSED: RequestKind = {
  title: 'Under-Assessed',
  nameOf: ({ asmnt_id, ownr_nm, adrs_tx }) =>
    `${asmnt_id || ['–', ownr_nm || adrs_tx].filter(Boolean).join(' ')}`,
  addHeading: 'Add Under Assessed Property',
  listRoute: '/ulberp/under-assesed/requests',
  addRoute: 'ulberp/under-assesed/requests',
  closeRoute: '/ulberp/under-assesed/requests/close',
  isAssessed: true,
  closingFields: [{ ...REMARKS_FIELD, heading: CLOSE_HEADING, required: 'Enter the remarks' }],
  texts: {
    createdMessage: 'New underAssessed Created',
    notCreatedMessage: 'Failed to create ticket in Under Assessed. Please contact the administrator.',
    closedMessage: 'underAssessed Issue Closed Successfully.',
    notClosedMessage: 'Failed to close ticket in Under Assessed. Please contact the administrator.',
  },
};

const formatYesNo = (mark: unknown) => (isFlagSet(mark) ? 'Yes' : 'No');

const CLOSED_STATUS = 'Closed';
export const markAsClosed = (request: PropertyRequest) => ({ ...request, undr_asmnt_sts_nm: CLOSED_STATUS });
const isClosed = ({ undr_asmnt_sts_nm }: PropertyRequest) => /^closed$/i.test(undr_asmnt_sts_nm ?? '');

/** Returns the form that shows a request, and can close it if it is still open. */
export const createCloseRequestForm = (kind: RequestKind, request: PropertyRequest): SavableForm => ({
  ...createRequestForm(kind, request),
  reread: async (reader, sent) => {
    const isSameRequest = (it: PropertyRequest) => sameId(it.asmnt_chnge_ky, request.asmnt_chnge_ky);
    const found = await reader.row(kind.listRoute, isSameRequest);
    if (found === undefined) return undefined;
    // If the server no longer lists a request, it was closed.
    const latestRequest = found ?? markAsClosed(request);
    return {
      ...createRequestForm(kind, latestRequest),
      ...(sent && { storedValues: findKnownStatus(request, latestRequest) }),
      whyReadOnly: isClosed(latestRequest)
        ? 'This request is already closed. Nothing was sent this time.'
        : undefined,
    };
  },
});

function findKnownStatus(openedRequest: PropertyRequest, latestRequest: PropertyRequest): Values {
  if (isClosed(latestRequest)) return { undr_asmnt_sts_nm: CLOSED_STATUS };
  const { undr_asmnt_sts_nm } = latestRequest;
  return undr_asmnt_sts_nm && undr_asmnt_sts_nm === openedRequest.undr_asmnt_sts_nm
    ? { undr_asmnt_sts_nm }
    : {};
}

function createRequestForm(kind: RequestKind, request: PropertyRequest): RecordForm {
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
      ['Is Apartment ?', formatYesNo(request.aprt_in)],
      ['No.of Floors', request.bldnm_flr_ct],
      ['Is Initated by Owner ?', formatYesNo(request.ctzn_intd_in)],
      ['Remarks', request.opn_nte_tx],
    ],
    ...(isClosed(request)
      ? { note: 'This request is closed.' }
      : { fields: kind.closingFields, submitLabel: 'Save' }),
    storedValues: { undr_asmnt_sts_nm },
    action: { confirmLabel: 'Close it', newValues: { undr_asmnt_sts_nm: CLOSED_STATUS } },
    request: ({ asmnt_id: typed, clse_nte_tx }) => [
      kind.closeRoute,
      { asmnt_id: typed === undefined ? asmnt_id : toComparableText(typed), clse_nte_tx, asmnt_chnge_ky },
    ],
    texts: {
      missingDataText: kind.texts.notClosedMessage,
      done: kind.texts.closedMessage,
      failed: kind.texts.notClosedMessage,
      doneMs: 5000,
      textsByStatus: { 700: ['Assesmant Number Not matched with Vorsk ERP', 8000] },
      messageMs: 3000,
    },
  };
}
