import { Injectable, inject, signal } from '@angular/core';
import { TranslateLoader, TranslateService, TranslationObject } from '@ngx-translate/core';
import { from } from 'rxjs';
import { encodeBase64 } from './api-service/base64';
import { Session } from './api-service/session';

const LANGUAGES = ['en', 'te'] as const;
type Language = (typeof LANGUAGES)[number];

const JSON_HEADERS = { Accept: 'application/json', 'Content-Type': 'application/json' };

/** Loads translations from `assets/i18n/`. Their keys are the English texts in the code. */
@Injectable()
export class TranslationFiles extends TranslateLoader {
  getTranslation(lang: string) {
    const file = fetch(`assets/i18n/${lang}.json`, { headers: JSON_HEADERS });
    return from(file.then((it): Promise<TranslationObject> => it.json()));
  }
}

/** The app's language, stored for the next start. */
@Injectable({ providedIn: 'root' })
export class TranslateConfigService {
  private readonly translate = inject(TranslateService);
  private readonly session = inject(Session);
  private readonly slctdLng = signal<Language>('en');

  constructor() {
    const stored = this.session.storedText('lng')();
    const language = LANGUAGES.find((it) => encodeBase64(it) === stored);
    if (language) this.setLanguage(language);
  }

  getSelectedLanguage() {
    return this.slctdLng.asReadonly();
  }

  setLanguage(setLang: Language) {
    this.session.store('lng', encodeBase64(setLang));
    this.slctdLng.set(setLang);
    this.translate.use(setLang);
    document.documentElement.lang = setLang;
  }
}
