/**
 * Lets tests reset the application's modules. Each module adds its variables and collections to `globalThis.moduleMemory`, and
 * `faultInjection/newPhone.ts` restores them.
 */
const COLLECTIONS = ['ObjectExpression', 'ArrayExpression', 'NewExpression'];

const withoutType = (value) => (value?.type.startsWith('TS') ? withoutType(value.expression) : value);

const namesIn = (body, kind, suits) =>
  body
    .map((value) => value.declaration ?? value)
    .filter((value) => value.type === 'VariableDeclaration' && value.kind === kind && !value.declare)
    .flatMap(({ declarations }) => declarations)
    .filter(({ id, init }) => id.type === 'Identifier' && suits(withoutType(init)))
    .map(({ id }) => id.name);

module.exports = ({ template }) => ({
  visitor: {
    Program(program, { filename }) {
      if (!/\/app\/(?!testing\/)/.test(filename) || /\.(test|fixture|bench)\.tsx?$/.test(filename)) return;
      const { body } = program.node;
      const changing = namesIn(body, 'let', () => true);
      const filled = namesIn(body, 'const', (value) => COLLECTIONS.includes(value?.type));
      if (!changing.length && !filled.length) return;
      const memory = `{ filled: [${filled}], read: () => [${changing}], write: (old) => { [${changing}] = old; } }`;
      const add = `(globalThis.moduleMemory ??= []).push(${memory});`;
      program.pushContainer('body', template.statement.ast(add, { placeholderPattern: false }));
    },
  },
});
