/// <reference types="node" />
import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { isStoredText, type StoredText, storedTexts } from './storedTexts';

const languages = ['installer', 'home'].flatMap((set) =>
  readdirSync(join(__dirname, set)).map((language) => join(set, language)),
);

test.each(languages)('the stored texts include those of %s', (language) => {
  const unknown = (Object.keys(storedTexts) as StoredText[]).filter((key) => {
    const [namespace, name = ''] = key.split('.');
    const file = join(__dirname, language, `${namespace}.json`);
    const text = existsSync(file) && JSON.parse(readFileSync(file, 'utf8'))[name];
    return text && !isStoredText(key, text);
  });
  expect(unknown).toEqual([]);
});
