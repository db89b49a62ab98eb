import { readFileSync, readdirSync } from 'node:fs';
import { posix } from 'node:path';
import angular from 'angular-eslint';
import tseslint from 'typescript-eslint';

/** A path as it is written everywhere but on Windows. */
const slashed = (path) => path.replaceAll('\\', '/');
const APP = slashed(`${import.meta.dirname}/src/app/`);
const SANDBOX = slashed(`${import.meta.dirname}/sandbox/`);
const FLOORS = ['pages', 'town', 'ui', 'providers'];
/** What keeps forms, what sends, what talks to the server. */
const ROOMS = ['forms', 'records', 'api-service'];
/** What ui/ would reach the server with. */
const SERVER = /^providers\/api-service\/(ask|http\.service)$/;

/** The feature that a file belongs to, `roads/potholes`; what lies beside features serves the whole room. */
const featureOf = (path) => /^pages\/([^/]+\/[^/]+)\//.exec(path)?.[1];

/** Why a file of the app may not import another one, both as paths below src/app. */
function whyNot(from, to) {
  const [its, floor] = [from, to].map((path) => FLOORS.indexOf(path.split('/')[0]));
  if (its < 0 || floor < 0) return undefined;
  if (floor < its) return `${FLOORS[its]}/ stands below ${FLOORS[floor]}/.`;
  if (FLOORS[its] === 'ui' && SERVER.test(to)) return 'ui/ knows only how things look and are used.';
  const [room, next] = [from, to].map((path) => ROOMS.indexOf(path.split('/')[1]));
  if (next >= 0 && next < room && !from.endsWith('.spec.ts'))
    return `${ROOMS[room]}/ stands below ${ROOMS[next]}/.`;
  const [own, other] = [featureOf(from), featureOf(to)];
  if (own && other && own !== other) {
    return 'A feature reaches another one by its address. What two share moves down: into their room, town/ or ui/.';
  }
  return undefined;
}

/**
 * Imports go one way: pages -> town -> ui -> providers, and there forms -> records -> api-service; what is far away is
 * named from the root.
 */
const house = {
  meta: { type: 'problem', schema: [] },
  create({ filename, report }) {
    const path = slashed(filename);
    if (!path.startsWith(APP)) return {};
    const from = path.slice(APP.length);
    const check = ({ source }) => {
      if (typeof source?.value !== 'string') return;
      const { value } = source;
      const isNear = value.startsWith('.');
      if (!isNear && !value.startsWith('@app/')) return;
      const to = isNear ? posix.join(posix.dirname(from), value) : value.slice('@app/'.length);
      const message = value.startsWith('../../') ? 'Name it from the root: @app/…' : whyNot(from, to);
      if (message) report({ node: source, message });
    };
    return { ImportDeclaration: check, ImportExpression: check, ExportNamedDeclaration: check };
  },
};

/** What a file imports, as paths below this folder and without their ending. */
function importsOf(path) {
  const names = readFileSync(path, 'utf8').matchAll(/(?:from |import\()'([^']+)'/g);
  const its = [...names].map(([, name]) => name.replace('@app/', `${APP}`).replace(/\.ts$/, ''));
  return its.map((name) => (name.startsWith('.') ? posix.join(posix.dirname(path), name) : name));
}

/** The files that import each other in a circle: all that is left without those that import none or that none imports. */
function circular() {
  const paths = [APP, SANDBOX].flatMap((folder) =>
    readdirSync(folder, { recursive: true }).map((name) => posix.join(folder, slashed(name))),
  );
  const files = new Map(
    paths.filter((path) => path.endsWith('.ts')).map((path) => [path.slice(0, -3), importsOf(path)]),
  );
  for (let size = -1; size !== files.size;) {
    size = files.size;
    const imported = new Set([...files.values()].flat());
    for (const [path, its] of files)
      if (!imported.has(path) || !its.some((it) => files.has(it))) files.delete(path);
  }
  return files;
}

/** No circles: whoever reads one of their files has to read all. */
const noCircles = {
  meta: { type: 'problem', schema: [] },
  create: ({ filename, report }) => ({
    Program(node) {
      circles ??= circular();
      const its = circles.get(slashed(filename).replace(/\.ts$/, ''))?.filter((it) => circles.has(it));
      if (its) report({ node, message: `It stands in a circle of imports, by way of ${its.join(', ')}.` });
    },
  }),
};
let circles;

/**
 * One import a part of the UI kit, from its own path: the kit's index would carry every part that any
 * screen uses into the first load. `eslint --fix` writes them.
 */
const kitByParts = {
  meta: { type: 'problem', fixable: 'code', schema: [] },
  create: (context) => ({
    ImportDeclaration(node) {
      const isWhole = node.source.value === '@ionic/angular' && node.importKind !== 'type';
      if (!isWhole && node.source.value !== '@ionic/angular/ion-icon') return;
      const message =
        "Import each part from its own path, like '@ionic/angular/ion-button', and icons from '@app/ui/icon' (eslint --fix).";
      const lines = node.specifiers.map(({ imported: { name } }) => {
        if (name === 'IonIcon') return "import { IonIcon } from '@app/ui/icon';";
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
    plugins: { app: { rules: { house, 'kit-by-parts': kitByParts, 'no-circles': noCircles } } },
    rules: {
      'app/house': 'error',
      'app/kit-by-parts': 'error',
      'app/no-circles': 'error',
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
    files: ['**/*.records.ts'],
    rules: {
      'no-restricted-syntax': [
        'error',
        {
          selector: 'TSPropertySignature > TSTypeAnnotation > TSArrayType',
          message: 'The server may send null for it: `Row[] | null`. What only the app makes is `readonly`.',
        },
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
);
