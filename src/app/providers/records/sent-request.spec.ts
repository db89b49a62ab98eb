import { fromStoredRequest, toStoredRequest } from './sent-request';

it('toStoredRequest() keeps the field names that older versions have stored on phones', () => {
  const sent = {
    rte: 'trees/7',
    body: { price: 7 },
    photos: ['/oak.jpg'],
    existingIds: [3],
    inputDigest: 'x',
    changedParts: { form: { price: 7 } },
    keepsFormOpen: true,
    changedValues: { price: 7 },
    valuesOfEarlierTries: { price: 6 },
    noticeAfterSave: 'Price 6.',
  };
  const stored = {
    rte: 'trees/7',
    body: { price: 7 },
    photos: ['/oak.jpg'],
    before: [3],
    entered: 'x',
    typed: { form: { price: 7 } },
    more: true,
    to: { price: 7 },
    left: { price: 6 },
    besides: 'Price 6.',
  };
  expect(toStoredRequest(sent)).toEqual(stored);
  expect(fromStoredRequest(stored)).toEqual(sent);
});
