import { TestBed } from '@angular/core/testing';
import { TranslateService, provideTranslateLoader, provideTranslateService } from '@ngx-translate/core';
import { inject } from 'vitest';
import { until } from '@testing/server';
import { TranslateConfigService, TranslationFiles } from './translate-config.service';

declare module 'vitest' {
  interface ProvidedContext {
    /** English texts that te.json translates, although the app doesn't contain them */
    unnamed: string[];
  }
}

it('each key of te.json is an English text of the app', () => {
  expect(inject('unnamed')).toEqual([
    'Available Services',
    'Category:',
    'Enter code from above image',
    'General-Revision Petition',
    'Issues related of Birth and Death Certificate',
    'Know your sachivalayam based on your current location.',
    'My Requests',
    'No Gievances registeted',
    'PhoneNumber',
    'RECOVER YOUR PASSWORD',
    'Sub Category :',
    'User :',
  ]);
});

describe('TranslateConfigService', () => {
  const fetched = vi.spyOn(window, 'fetch');

  beforeEach(() => {
    fetched.mockReset().mockImplementation(async () => Response.json({ Logout: 'లాగ్ అవుట్' }));
    TestBed.configureTestingModule({
      providers: [provideTranslateService({ loader: provideTranslateLoader(TranslationFiles) })],
    });
  });

  const shown = (text: string) => TestBed.inject(TranslateService).instant(text);

  it('starts in the language that was selected last', async () => {
    localStorage.setItem('lng', btoa('te'));
    expect(TestBed.inject(TranslateConfigService).getSelectedLanguage()()).toBe('te');
    expect(shown('Logout')).toBe('Logout');
    await until(() => expect([shown('Logout'), shown('Depth')]).toEqual(['లాగ్ అవుట్', 'Depth']));
    expect(fetched).toHaveBeenCalledWith('assets/i18n/te.json', expect.anything());
  });

  it.each(['', '%', btoa('xx')])('starts in English when the stored language is "%s"', (stored) => {
    localStorage.setItem('lng', stored);
    expect(TestBed.inject(TranslateConfigService).getSelectedLanguage()()).toBe('en');
    expect(fetched).not.toHaveBeenCalled();
  });
});
