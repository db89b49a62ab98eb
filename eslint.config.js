import angular from 'angular-eslint';
import tseslint from 'typescript-eslint';

/** Imports go one way: pages -> town -> ui -> providers. */
const mayNotImport = (files, folders, why) => ({
  files,
  rules: {
    'no-restricted-imports': [
      'error',
      {
        patterns: [{ group: folders.flatMap((folder) => [`**/${folder}`, `**/${folder}/**`]), message: why }],
      },
    ],
  },
});

/**
 * One import a part of the UI kit, from its own path: the kit's index would carry every part that any
 * screen uses into the first load. `eslint --fix` writes them.
 */
const kitByParts = {
  meta: { type: 'problem', fixable: 'code', schema: [] },
  create: (context) => ({
    ImportDeclaration(node) {
      if (node.source.value !== '@ionic/angular' || node.importKind === 'type') return;
      const message = "Import each part from its own path, like '@ionic/angular/ion-button' (eslint --fix).";
      const lines = node.specifiers.map(({ imported: { name } }) => {
        const part = name.replace('provideIonicAngular', 'provide').replace(/\B[A-Z]/g, '-$&');
        return `import { ${name} } from '@ionic/angular/${part.toLowerCase()}';`;
      });
      context.report({ node, message, fix: (fixer) => fixer.replaceText(node, lines.join('\n')) });
    },
  }),
};

export default tseslint.config(
  { ignores: ['dist/', '.angular/', 'node_modules/', 'android/', 'ios/', 'test-results/'] },
  {
    files: ['**/*.ts'],
    extends: [
      ...tseslint.configs.recommended,
      ...tseslint.configs.stylistic,
      ...angular.configs.tsRecommended,
    ],
    processor: angular.processInlineTemplates,
    plugins: { app: { rules: { 'kit-by-parts': kitByParts } } },
    rules: {
      'app/kit-by-parts': 'error',
      '@typescript-eslint/no-restricted-imports': [
        'error',
        {
          name: '@angular/common',
          allowImportNames: ['DOCUMENT', 'Location'],
          message: 'Any pipe or directive of it brings all of them into the first load: 14 kB.',
        },
      ],
      '@typescript-eslint/no-unused-vars': ['error', { argsIgnorePattern: '^_', ignoreRestSiblings: true }],
      '@angular-eslint/component-class-suffix': 'off',
      '@angular-eslint/component-selector': [
        'error',
        { type: 'element', prefix: ['app', 'page'], style: 'kebab-case' },
      ],
    },
  },
  {
    files: ['**/*.spec.ts'],
    rules: {
      'no-restricted-properties': [
        'error',
        ...['waitFor', 'waitUntil'].map((property) => ({
          object: 'vi',
          property,
          message: 'It gives up after a second. Use `until` or `tap` of src/testing/server.ts.',
        })),
      ],
    },
  },
  {
    files: ['**/*.html'],
    extends: [...angular.configs.templateRecommended, ...angular.configs.templateAccessibility],
  },
  mayNotImport(['src/app/providers/**/*.ts'], ['ui', 'town', 'pages'], 'providers/ stands below all others.'),
  mayNotImport(
    ['src/app/ui/**/*.ts'],
    ['town', 'pages', 'api-service/ask', 'api-service/http.service'],
    'ui/ knows only how things look and are used.',
  ),
  mayNotImport(['src/app/town/**/*.ts'], ['pages'], 'town/ knows no feature.'),
);
