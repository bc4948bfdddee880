/// <reference types="node" />
// Finds texts that the code uses and the English catalogue lacks, and faults in the translations: missing texts, other
// placeholders, and other technical terms than those in `tradeWords.json`:
// npx tsx scripts/checkTexts.ts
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

/** Leaves out plural forms such as `{{count|client|clients}}`: `{{count}}` stands beside them. */
const placeholders = (text: string) => [...new Set(text.match(/\{\{[^|}]*\}\}/g))].sort().join(' ');

/** Other languages have one form. */
const PLURAL_FORMS: Record<string, number> = { en: 2, es: 2, ru: 3, tr: 2 };

const wrongForms = (language: string, text: string) =>
  (text.match(/\{\{[^}]*\|[^}]*\}\}/g) ?? []).filter(
    (place) => place.split('|').length - 1 !== (PLURAL_FORMS[language] ?? 1),
  );

type TradeWord = {
  en: string;
  checked?: boolean;
  /** Keys of texts whose translations may lack the word. */
  freely?: string[];
  words: Record<string, string>;
};

const tradeWords: TradeWord[] = JSON.parse(readFileSync(join(__dirname, 'tradeWords.json'), 'utf8'));

const asked = tradeWords
  .filter(({ checked }) => checked)
  .map((word) => ({ ...word, pattern: new RegExp(`(?<![\\w-])${word.en}(s|es)?(?![\\w-])`, 'i') }));

/**
 * Returns the technical terms of the English text that the translation lacks. A term may have several stems:
 * "точк/точек".
 */
const otherWords = (language: string, key: string, original: string, text: string) => {
  const lower = text.toLocaleLowerCase(language);
  const isThere = (stem: string) => lower.includes(stem.toLocaleLowerCase(language));
  return asked
    .filter(({ pattern, freely }) => pattern.test(original) && !freely?.includes(key))
    .flatMap(({ en, words: { [language]: stems = en } }) => (stems.split('/').some(isThere) ? [] : `${en} (${stems})`));
};

/**
 * Names of places and programmes, which English takes from the cloud, and parts of the day, which only English
 * and Chinese use to tell the time.
 */
const OPTIONAL_KEYS = /^(places\.|programmes\.|deviceUpdate\.about[A-Z])/;

const problems: string[] = [];
const english = new Set<string>();

for (const set of ['installer', 'home']) {
  const texts = read(set, 'en');
  for (const key of texts.keys()) english.add(key);
  for (const language of readdirSync(join(textRoot, set))) {
    const translated = read(set, language);
    const say = (key: string, fault: string) => problems.push(`${set}/${language}  ${key}: ${fault}`);
    for (const [key, original] of texts) {
      const text = translated.get(key);
      if (text === undefined) {
        if (!OPTIONAL_KEYS.test(key)) say(key, 'missing');
        continue;
      }
      const [wanted, found] = [original, text].map((each) => placeholders(each) || 'none');
      if (wanted !== found) say(key, `placeholders ${found}, in English ${wanted}`);
      for (const place of wrongForms(language, text)) say(key, `${place} has not as many forms as the language`);
      for (const word of otherWords(language, key, original, text)) say(key, `has no ${word}`);
    }
    for (const key of translated.keys())
      if (!texts.has(key) && !OPTIONAL_KEYS.test(key)) say(key, 'no such text in English');
  }
}

/** Returns the texts that an argument may have: its own, or those that a condition chooses from. */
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
