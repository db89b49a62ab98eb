import { HttpTestingController } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { TranslateService, provideTranslateLoader, provideTranslateService } from '@ngx-translate/core';
import { TranslateConfigService, TranslationFiles } from './translate-config.service';

describe('TranslateConfigService', () => {
  beforeEach(() => {
    TestBed.configureTestingModule({
      providers: [provideTranslateService({ loader: provideTranslateLoader(TranslationFiles) })],
    });
  });

  const shown = (text: string) => TestBed.inject(TranslateService).instant(text);

  it('goes on in the language of the last run; a text without an entry stays as it is', () => {
    localStorage.setItem('lng', btoa('te'));
    expect(TestBed.inject(TranslateConfigService).getSelectedLanguage()()).toBe('te');
    expect(shown('Logout')).toBe('Logout');
    TestBed.inject(HttpTestingController).expectOne('assets/i18n/te.json').flush({ Logout: 'లాగ్ అవుట్' });
    expect([shown('Logout'), shown('Depth')]).toEqual(['లాగ్ అవుట్', 'Depth']);
  });

  it.each(['', '%', btoa('xx')])('starts in English when "%s" is stored', (stored) => {
    localStorage.setItem('lng', stored);
    expect(TestBed.inject(TranslateConfigService).getSelectedLanguage()()).toBe('en');
    TestBed.inject(HttpTestingController).verify();
  });
});
