import { existsSync, readFileSync, readdirSync } from 'node:fs';
import { posix } from 'node:path';
import angular from 'angular-eslint';
import tseslint from 'typescript-eslint';

/** Replaces the backslashes of a Windows path. */
const slashed = (path) => path.replaceAll('\\', '/');
const APP = slashed(`${import.meta.dirname}/src/app/`);
const MOCK_SERVER = slashed(`${import.meta.dirname}/mock-server/`);
/** The folders of the app, the highest layer first. */
const LAYERS = ['pages', 'town', 'ui', 'providers'];
/** The layers within `providers/`, the highest first. */
const SAVING_LAYERS = ['forms', 'records', 'api-service'];
/** The files that send requests. `ui/` must not import them. */
const SERVER = /^providers\/api-service\/(api|http\.service)$/;

/** Returns a file's feature, such as `roads/potholes`. Returns undefined for files that a whole group shares. */
const featureOf = (path) => /^pages\/([^/]+\/[^/]+)\//.exec(path)?.[1];

/** Returns a file's index in `SAVING_LAYERS`, or -1. */
const savingLayerOf = (path) => SAVING_LAYERS.indexOf(path.split('/')[1]);

/** Returns the highest saving layer that a file belongs to or, if it is in none, that it reaches through its imports. */
function highestSavingLayer(path, visited = new Set()) {
  const own = savingLayerOf(path);
  if (own >= 0) return own;
  if (visited.has(path) || !path.startsWith('providers/') || !existsSync(`${APP}${path}.ts`)) return Infinity;
  visited.add(path);
  const imported = importsOf(`${APP}${path}.ts`).filter((it) => it.startsWith(APP));
  return Math.min(Infinity, ...imported.map((it) => highestSavingLayer(it.slice(APP.length), visited)));
}

/** Returns why a file must not import another one; undefined if it may. Both are paths relative to `src/app/`. */
function whyNot(from, to) {
  const [layer, toLayer] = [from, to].map((path) => LAYERS.indexOf(path.split('/')[0]));
  if (layer < 0 || toLayer < 0) return undefined;
  if (toLayer < layer) return `${LAYERS[layer]}/ stands below ${LAYERS[toLayer]}/.`;
  if (LAYERS[layer] === 'ui' && SERVER.test(to)) return 'ui/ knows only how things look and are used.';
  const fromLayer = savingLayerOf(from);
  const next = fromLayer > 0 && !from.endsWith('.spec.ts') ? highestSavingLayer(to) : fromLayer;
  if (next < fromLayer) return `${SAVING_LAYERS[fromLayer]}/ stands below ${SAVING_LAYERS[next]}/.`;
  const [own, other] = [featureOf(from), featureOf(to)];
  if (own && other && own !== other) {
    return 'A feature reaches another one by its address. What two share moves down: into the folder of their group, town/ or ui/.';
  }
  return undefined;
}

/**
 * Lint rule: imports go one way, pages -> town -> ui -> providers, and within `providers/` forms -> records ->
 * api-service. Imports from more than one folder up are written as `@app/…`.
 */
const layers = {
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

/** Returns the paths of the files that a file imports, without their extensions. */
function importsOf(path) {
  const names = readFileSync(path, 'utf8').matchAll(/(?:from |import\()'([^']+)'/g);
  const paths = [...names].map(([, name]) => name.replace('@app/', `${APP}`).replace(/\.ts$/, ''));
  return paths.map((name) => (name.startsWith('.') ? posix.join(posix.dirname(path), name) : name));
}

/**
 * Returns the files with circular imports, and what they import. Repeatedly removes all files that import none of the
 * others, or that none of them imports: the files in a circle remain.
 */
function circular() {
  const paths = [APP, MOCK_SERVER].flatMap((folder) =>
    readdirSync(folder, { recursive: true }).map((name) => posix.join(folder, slashed(name))),
  );
  const files = new Map(
    paths.filter((path) => path.endsWith('.ts')).map((path) => [path.slice(0, -3), importsOf(path)]),
  );
  for (let size = -1; size !== files.size;) {
    size = files.size;
    const imported = new Set([...files.values()].flat());
    for (const [path, imports] of files)
      if (!imported.has(path) || !imports.some((it) => files.has(it))) files.delete(path);
  }
  return files;
}

/** Lint rule: no circular imports. To understand one file of a circle, you have to read all of them. */
const noCircles = {
  meta: { type: 'problem', schema: [] },
  create: ({ filename, report }) => ({
    Program(node) {
      circles ??= circular();
      const next = circles.get(slashed(filename).replace(/\.ts$/, ''))?.filter((it) => circles.has(it));
      if (next) report({ node, message: `It stands in a circle of imports, by way of ${next.join(', ')}.` });
    },
  }),
};
let circles;

/**
 * Lint rule: import each component of the UI kit from its own path. Imports from the kit's index would add the
 * components of all screens to the first load. `eslint --fix` corrects them.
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
    plugins: { app: { rules: { layers, 'kit-by-parts': kitByParts, 'no-circles': noCircles } } },
    rules: {
      'app/layers': 'error',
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
