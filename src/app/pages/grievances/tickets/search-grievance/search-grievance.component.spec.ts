import { ComponentFixture, TestBed } from '@angular/core/testing';
import { expectNoRequests, requestOf, typeInto, until } from '@testing/server';
import SearchGrievanceComponent from './search-grievance.component';

const SEARCH = 'support/grievances/search';

describe('SearchGrievanceComponent', () => {
  let screen: ComponentFixture<SearchGrievanceComponent>;
  const text = () => screen.nativeElement.textContent;
  const send = (selector: string, event: string, value: string) =>
    screen.nativeElement.querySelector(selector).dispatchEvent(new CustomEvent(event, { detail: { value } }));
  const search = async (typed: string) => {
    const box = screen.nativeElement.querySelector('input');
    typeInto(box, typed);
    screen.nativeElement.querySelector('.box ion-button').click();
    await screen.whenStable();
  };

  beforeEach(() => {
    screen = TestBed.createComponent(SearchGrievanceComponent);
    screen.autoDetectChanges();
  });

  it.each([
    ['removes spaces around a phone number', 'ctzn_ph', ' 9000000011 ', '9000000011'],
    ['refuses a phone number with nine digits', 'ctzn_ph', '900000001', null],
    ['removes +91 from a phone number', 'ctzn_ph', '+919000000011', '9000000011'],
    ['removes a space within a phone number', 'ctzn_ph', '90000 00011', '9000000011'],
    ['removes the # from a ticket ID', 'tckt_id', ' #0042 ', '0042'],
    ['refuses a ticket ID with a letter', 'tckt_id', '42a', null],
    ['refuses an empty ticket ID', 'tckt_id', ' ', null],
  ])('%s', async (_, type, typed, sent) => {
    send('ion-segment', 'ionChange', type);
    await screen.whenStable();
    await search(typed);
    if (sent) {
      expect(requestOf(SEARCH, 'POST').data).toEqual({ tckt_id: '', ctzn_ph: '', [type]: sent });
    } else {
      expectNoRequests();
      expect(text()).toContain(typed.trim() ? 'Invalid ticket ID' : 'Please enter a ticket ID');
    }
  });

  it('keeps the found tickets when the next search finds nothing', async () => {
    await search('9000000011');
    requestOf(SEARCH, 'POST').flush({ status: 200, data: [{ tckt_id: 4711 }] });
    await until(() => expect(text()).toContain('#4711'));
    await search('9000000012');
    requestOf(SEARCH, 'POST').flush({ status: 200, data: [] });
    await until(() => expect(text()).toContain('Invalid ticket ID'));
    expect(text()).toContain('#4711');
    expect(text()).toContain('Found for 9000000011');
    await search('9000000012');
    requestOf(SEARCH, 'POST').error();
    await until(() => expect(text()).toContain('The search needs a connection'));

    await search('9000000013');
    const late = requestOf(SEARCH, 'POST');
    send('ion-segment', 'ionChange', 'tckt_id');
    late.flush({ status: 200, data: [{ tckt_id: 4712 }] });
    await screen.whenStable();
    expect(text()).not.toContain('#47');
    expect(text()).toContain('Please enter your ticket ID');
  });
});
