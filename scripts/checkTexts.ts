/// <reference types="node" />
// Finds texts that the code asks for and the English catalogue lacks, and translations whose placeholders differ from
// the English text: npx tsx scripts/checkTexts.ts
import { readdirSync, readFileSync } from 'node:fs';
import { join, relative } from 'node:path';
import ts from 'typescript';

const root = join(__dirname, '..');
const textRoot = join(root, 'app', 'core', 'text');

type Texts = Map<string, string>;

const flatten = (tree: object, prefix: string, texts: Texts) => {
  for (const [name, part] of Object.entries(tree)) {
    if (typeof part === 'object') flatten(part, `${prefix}${name}.`, texts);
    else texts.set(prefix + name, part);
  }
  return texts;
};

const read = (set: string, language: string): Texts => {
  const folder = join(textRoot, set, language);
  const texts: Texts = new Map();
  for (const file of readdirSync(folder).filter((name) => name.endsWith('.json'))) {
    flatten(JSON.parse(readFileSync(join(folder, file), 'utf8')), `${file.replace(/^_|\.json$/g, '')}.`, texts);
  }
  return texts;
};

/** A word in several forms, `{{count|client|clients}}`, needs its number, which stands there anyway. */
const placeholders = (text: string) => [...new Set(text.match(/\{\{[^|}]*\}\}|%\{.*?\}/g))].sort().join(' ');

const problems: string[] = [];
const english = new Set<string>();

for (const set of ['installer', 'home']) {
  const texts = read(set, 'en');
  for (const key of texts.keys()) english.add(key);
  for (const language of readdirSync(join(textRoot, set))) {
    for (const [key, text] of read(set, language)) {
      const original = texts.get(key);
      if (original === undefined || placeholders(original) === placeholders(text)) continue;
      const [wanted, found] = [original, text].map((each) => placeholders(each) || 'none');
      problems.push(`${set}/${language}  ${key}: placeholders ${found}, in English ${wanted}`);
    }
  }
}

/** The texts that an argument may be: itself, or what a condition chooses from. */
const literals = (node: ts.Node | undefined): ts.StringLiteralLike[] => {
  if (!node) return [];
  if (ts.isStringLiteralLike(node)) return [node];
  if (ts.isParenthesizedExpression(node)) return literals(node.expression);
  if (ts.isConditionalExpression(node)) return [...literals(node.whenTrue), ...literals(node.whenFalse)];
  if (ts.isBinaryExpression(node) && ['??', '||'].includes(node.operatorToken.getText())) {
    return [...literals(node.left), ...literals(node.right)];
  }
  return [];
};

const checkFile = (file: string) => {
  const source = ts.createSourceFile(file, readFileSync(file, 'utf8'), ts.ScriptTarget.Latest, true);
  const visit = (node: ts.Node) => {
    if (ts.isCallExpression(node) && /^(?:I18n\.)?t$/.test(node.expression.getText())) {
      for (const literal of literals(node.arguments[0])) {
        if (english.has(literal.text)) continue;
        const line = source.getLineAndCharacterOfPosition(literal.getStart()).line + 1;
        problems.push(`${relative(root, file)}:${line}  ${literal.text}: no English text`);
      }
    }
    ts.forEachChild(node, visit);
  };
  visit(source);
};

for (const entry of readdirSync(join(root, 'app'), { recursive: true, encoding: 'utf8' })) {
  if (/(?<!\.test|\.d)\.tsx?$/.test(entry)) checkFile(join(root, 'app', entry));
}

console.log(problems.length ? `${problems.join('\n')}\n${problems.length} problems` : 'every text is there');
process.exitCode = problems.length ? 1 : 0;
