import { expect, test } from '@playwright/test';
import ts from 'typescript';
import { ALLOWED_KEYS } from '../mock-server/bodies.ts';
import { ROUTES_WITHOUT_SHARED_RECORD } from '../src/app/providers/records/unshared-routes.ts';
import { isChangingRoute, routesWithBody } from './changes.ts';

/** For each method of `Api`: which of its arguments is the route (0: the first). */
const ROUTE_AT: Readonly<Record<string, number>> = { get: 0, list: 0, load: 1, reply: 0, row: 0 };

/**
 * Returns the routes that an expression in the app's code can result in. Inserted values become 1:
 * route`tickets/${id}` is 'tickets/1'.
 */
function routesOf(expression: ts.Expression, types: ts.TypeChecker): readonly string[] {
  if (ts.isTaggedTemplateExpression(expression)) {
    const { template } = expression;
    if (ts.isNoSubstitutionTemplateLiteral(template)) return [template.text];
    return [template.head.text + template.templateSpans.map(({ literal }) => `1${literal.text}`).join('')];
  }
  const type = types.getTypeAtLocation(expression);
  return (type.isUnion() ? type.types : [type]).flatMap((it) => (it.isStringLiteral() ? it.value : []));
}

test('requests that store something are sent by `Records` or listed in ROUTES_WITHOUT_SHARED_RECORD', () => {
  const { options, fileNames } = ts.parseJsonConfigFileContent(
    ts.readConfigFile('tsconfig.app.json', ts.sys.readFile).config,
    ts.sys,
    '.',
  );
  const program = ts.createProgram(fileNames, options);
  const types = program.getTypeChecker();
  const others = Object.keys(ROUTES_WITHOUT_SHARED_RECORD);
  const found = new Set<string>();
  const unnamed: string[] = [];
  const visit = (node: ts.Node) => {
    ts.forEachChild(node, visit);
    if (!ts.isCallExpression(node) || !ts.isPropertyAccessExpression(node.expression)) return;
    const { expression: of, name } = node.expression;
    const at = ROUTE_AT[name.text];
    if (at === undefined || types.getTypeAtLocation(of).symbol?.name !== 'Api' || !node.arguments[at]) return;
    const options = node.arguments[at + 1] && types.getTypeAtLocation(node.arguments[at + 1]);
    const isPosted = name.text === 'row' ? !!node.arguments[2] : !!options?.getProperty('post');
    const method = isPosted ? 'POST' : 'GET';
    for (const rte of routesOf(node.arguments[at], types)) {
      if (!isChangingRoute(method, rte)) continue;
      const entry = others.find((other) => rte.replace(/^\//, '').startsWith(other));
      if (entry) found.add(entry);
      else unnamed.push(`${node.getSourceFile().fileName}: ${method} ${rte}`);
    }
  };
  for (const file of program.getSourceFiles()) if (file.fileName.includes('/src/app/')) visit(file);
  expect(unnamed).toEqual([]);
  expect(found.size).toBeGreaterThan(0);
});

test('each route of the mock server that stores something has its keys in ALLOWED_KEYS', () => {
  expect(Object.keys(ALLOWED_KEYS).toSorted()).toEqual(routesWithBody.toSorted());
});
