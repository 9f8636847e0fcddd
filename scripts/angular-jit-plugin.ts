import { angularJitApplicationTransform } from '@angular/compiler-cli';
import ts from 'typescript';
import type { Plugin } from 'vitest/config';

const compilerOptions: ts.CompilerOptions = {
  target: ts.ScriptTarget.ES2024,
  module: ts.ModuleKind.ESNext,
  experimentalDecorators: true,
  isolatedModules: true,
  noLib: true,
  noResolve: true,
  sourceMap: true,
  types: [],
};

/** Swaps the template address for the template's text and drops the styles, which tests do not need. */
function inlineResources(source: string): string {
  const imports: string[] = [];
  const code = source
    .replace(/templateUrl: '([^']+)'/g, (_match, path: string) => {
      const name = `inlinedTemplate${imports.length}`;
      imports.push(`import ${name} from './${path}?raw';`);
      return `template: ${name}`;
    })
    .replace(/styleUrl: '[^']+'|styleUrls: \[[^\]]*\]|styles: `[^`]*`/g, 'styles: []');
  return imports.join('') + code;
}

/**
 * Lets Vitest load components one file at a time, without the whole-program build. Angular's own transform turns
 * signal inputs, outputs and queries into the metadata that its run-time compiler reads.
 */
export function angularJit(): Plugin {
  return {
    name: 'angular-jit',
    enforce: 'pre',
    transform(source, id) {
      if (!id.endsWith('.ts') || !/@(Component|Directive)\(/.test(source)) {
        return undefined;
      }
      const file = ts.createSourceFile(id, inlineResources(source), ts.ScriptTarget.ES2024, true);
      const host = ts.createCompilerHost(compilerOptions);
      host.getSourceFile = (name) => (name === id ? file : undefined);
      const program = ts.createProgram([id], compilerOptions, host);
      const output = { code: '', map: '' };
      const keep = (name: string, text: string) => {
        output[name.endsWith('.map') ? 'map' : 'code'] = text.replace(/^\/\/# sourceMappingURL=.*/m, '');
      };
      program.emit(file, keep, undefined, false, { before: [angularJitApplicationTransform(program)] });
      return output;
    },
  };
}
