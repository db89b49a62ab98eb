/**
 * Finds unknown options that TypeScript overlooks. If `send()` has no option `says`, TypeScript reports `send({ says:
 * true })`, but not this:
 *
 * const texts = { says: true };
 * send({ ...texts });
 */
import ts from 'typescript';

const [config] = process.argv.slice(2);
const host = { ...ts.sys, onUnRecoverableConfigFileDiagnostic: console.error };
const { fileNames, options } = ts.getParsedCommandLineOfConfigFile(config, {}, host)!;
const program = ts.createProgram(fileNames, options);
const checker = program.getTypeChecker();
const isProjectFile = (file: ts.SourceFile) => !program.isSourceFileFromExternalLibrary(file);

const splitUnion = (type: ts.Type) => (type.isUnion() ? type.types : [type]);
const optionsOf = (types: readonly ts.Type[]) => types.flatMap((type) => checker.getPropertiesOfType(type));
const typesOf = (all: readonly ts.Symbol[]) => all.flatMap((it) => splitUnion(checker.getTypeOfSymbol(it)));

const isInLiteral = ({ valueDeclaration: it }: ts.Symbol) =>
  !!it && (ts.isPropertyAssignment(it) || ts.isShorthandPropertyAssignment(it));

/** Returns the names of options that `spread` has, but `wanted` doesn't. */
function findUnknownOptions(spread: readonly ts.Type[], wanted: readonly ts.Type[]): string[] {
  const known = optionsOf(wanted);
  const isOpen = !known.length || wanted.some((type) => checker.getIndexInfosOfType(type).length);
  const isForeign = known.some(
    ({ declarations = [] }) => !declarations.every((it) => isProjectFile(it.getSourceFile())),
  );
  if (isOpen || isForeign) return [];
  return optionsOf(spread)
    .filter(isInLiteral)
    .flatMap((it) => {
      const matching = known.filter(({ name }) => name === it.name);
      return matching.length ? findUnknownOptions(typesOf([it]), typesOf(matching)) : it.name;
    });
}

function check(file: ts.SourceFile, node: ts.Node = file) {
  const wanted = ts.isSpreadAssignment(node) && checker.getContextualType(node.parent);
  const names = wanted
    ? findUnknownOptions(splitUnion(checker.getTypeAtLocation(node.expression)), splitUnion(wanted))
    : [];
  if (names.length) {
    const { line } = file.getLineAndCharacterOfPosition(node.getStart());
    console.error(`${file.fileName}:${line + 1}: nothing takes ${names.join(', ')}`);
    process.exitCode = 1;
  }
  ts.forEachChild(node, (child) => check(file, child));
}

for (const file of program.getSourceFiles()) if (isProjectFile(file) && !file.isDeclarationFile) check(file);
