// TypeScript refuses a setting that its type doesn't know, such as one that was renamed, but not where it is spread:
// `const texts = { says: true }; send({ ...texts })`. This finds those.
import ts from 'typescript';

const [config] = process.argv.slice(2);
const host = { ...ts.sys, onUnRecoverableConfigFileDiagnostic: console.error };
const { fileNames, options } = ts.getParsedCommandLineOfConfigFile(config, {}, host)!;
const program = ts.createProgram(fileNames, options);
const checker = program.getTypeChecker();
const isOurs = (file: ts.SourceFile) => !program.isSourceFileFromExternalLibrary(file);

const typesIn = (type: ts.Type) => (type.isUnion() ? type.types : [type]);
const settingsOf = (types: readonly ts.Type[]) => types.flatMap((type) => checker.getPropertiesOfType(type));
const typesOf = (its: readonly ts.Symbol[]) => its.flatMap((it) => typesIn(checker.getTypeOfSymbol(it)));

/** Written into an object, and not known from an interface. */
const isWritten = ({ valueDeclaration: it }: ts.Symbol) =>
  !!it && (ts.isPropertyAssignment(it) || ts.isShorthandPropertyAssignment(it));

/** The names of the settings that have no place there, also inside of others. */
function unknownIn(spread: readonly ts.Type[], wanted: readonly ts.Type[]): string[] {
  const known = settingsOf(wanted);
  const isOpen = !known.length || wanted.some((type) => checker.getIndexInfosOfType(type).length);
  const isForeign = known.some(
    ({ declarations = [] }) => !declarations.every((it) => isOurs(it.getSourceFile())),
  );
  if (isOpen || isForeign) return [];
  return settingsOf(spread)
    .filter(isWritten)
    .flatMap((it) => {
      const same = known.filter(({ name }) => name === it.name);
      return same.length ? unknownIn(typesOf([it]), typesOf(same)) : it.name;
    });
}

function look(file: ts.SourceFile, node: ts.Node = file) {
  const wanted = ts.isSpreadAssignment(node) && checker.getContextualType(node.parent);
  const names = wanted ? unknownIn(typesIn(checker.getTypeAtLocation(node.expression)), typesIn(wanted)) : [];
  if (names.length) {
    const { line } = file.getLineAndCharacterOfPosition(node.getStart());
    console.error(`${file.fileName}:${line + 1}: nothing takes ${names.join(', ')}`);
    process.exitCode = 1;
  }
  ts.forEachChild(node, (child) => look(file, child));
}

for (const file of program.getSourceFiles()) if (isOurs(file) && !file.isDeclarationFile) look(file);
