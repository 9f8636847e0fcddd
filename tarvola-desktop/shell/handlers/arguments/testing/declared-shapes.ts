/*
 * Reads the argument types of the channel API through the TypeScript compiler and turns them into
 * run-time shapes. The loop at the end hands each channel's parameters to fieldsOf, which marks
 * the optional ones and asks shapeOf for each type. Object types go on to recordOf, which returns
 * to fieldsOf for their members. All of them fill one result, where a named record is stored under
 * its name and referred to by it.
 */
import ts from 'typescript';
import type { ArgumentShapes, Fields, Shape } from '../shape';

const API_FILE = 'common/channel/api.ts';
const NOTHING = ts.TypeFlags.Undefined | ts.TypeFlags.Null | ts.TypeFlags.Void;

/** Asks the compiler for the argument types of every channel. */
export function declaredShapes(): ArgumentShapes {
  const program = ts.createProgram([API_FILE], {
    strict: true,
    types: [],
    lib: ['lib.esnext.d.ts'],
    module: ts.ModuleKind.Preserve,
  });
  const checker = program.getTypeChecker();
  const shapes: ArgumentShapes = { channels: {}, records: {} };
  const names = new Map<ts.Type, string>();
  const alternatives = (type: ts.Type) => (type.isUnion() ? type.types : [type]);

  function fieldsOf(members: [name: string, type: ts.Type][]): Fields {
    const entries = members.map(([name, type]) => {
      // An `id: number | null` becomes `id?` with the shape "number": the mark carries the null,
      // and the type is stripped of it before shapeOf sees it.
      const isOptional = alternatives(type).some(({ flags }) => flags & (NOTHING | ts.TypeFlags.Unknown));
      return [isOptional ? `${name}?` : name, shapeOf(checker.getNonNullableType(type))];
    });
    return Object.fromEntries(entries);
  }

  function recordOf(type: ts.Type): Shape {
    const members = type.getProperties().map((it): [string, ts.Type] => [it.name, checker.getTypeOfSymbol(it)]);
    if (members.length === 0) return type.getStringIndexType() ? 'object' : 'unknown';
    const name = checker.typeToString(type);
    if (type.getProperty('BYTES_PER_ELEMENT')) return 'bytes';
    if (!/^\w+$/.test(name)) return { fields: fieldsOf(members) };
    // The name is noted before the members are walked, so that a type containing itself meets its
    // own name and the recursion ends.
    if (!names.has(type)) {
      names.set(type, name);
      shapes.records[name] = fieldsOf(members);
    }
    return name;
  }

  function shapeOf(type: ts.Type): Shape {
    const types = alternatives(type);
    if (types.some(({ flags }) => flags & NOTHING)) return 'unknown';
    // Literals are string-like too, so they come first, or 'a' | 'b' would widen to "string".
    // Boolean is itself a union of true and false and therefore has to be tested before unions.
    if (types.every((it) => it.isStringLiteral())) return { oneOf: types.map(({ value }) => value).sort() };
    if (types.every(({ flags }) => flags & ts.TypeFlags.StringLike)) return 'string';
    if (types.every(({ flags }) => flags & ts.TypeFlags.NumberLike)) return 'number';
    if (types.every(({ flags }) => flags & ts.TypeFlags.BooleanLike)) return 'boolean';
    if (type.isUnion()) return { anyOf: types.map(shapeOf) };
    if (checker.isArrayLikeType(type)) return { list: shapeOf(type.getNumberIndexType()!) };
    return recordOf(type);
  }

  const api = checker.getSymbolAtLocation(program.getSourceFile(API_FILE)!)!;
  const invokeApi = checker.getDeclaredTypeOfSymbol(checker.tryGetMemberInModuleExports('InvokeApi', api)!);
  for (const key of invokeApi.getProperties()) {
    for (const channel of checker.getTypeOfSymbol(key).getProperties()) {
      const [signature] = checker.getTypeOfSymbol(channel).getCallSignatures();
      const { parameters = [] } =
        checker.signatureToSignatureDeclaration(signature, ts.SyntaxKind.FunctionType, undefined, undefined) ?? {};
      const named = parameters.map(({ name }, index): [string, ts.Type] => [
        ts.isIdentifier(name) ? name.text : `argument${index}`,
        signature.getTypeParameterAtPosition(index),
      ]);
      // argumentCheck pairs these names with the arguments by position, so the order of the
      // parameters has to survive.
      shapes.channels[`${key.name}.${channel.name}`] = fieldsOf(named);
    }
  }
  return shapes;
}
