/*
 * Holds the questions and rating scales for each kind of event, with every text as an English and
 * Chinese pair. The questions are shared between kinds, and a request picks one questionnaire and
 * walks through it recursively, replacing each pair by the text in the wanted language.
 */
import type { Doc } from './world';

// What visitors of an event are asked, by language and kind of event.

type Words = [english: string, chinese: string];

/**
 * `fields` is spread last, so it can add properties or replace the ones before it.
 */
const makeChoice = (type: 1 | 2 | 3, title: Words, selection: Words[], fields: Doc = {}) => ({
  type,
  title,
  selection,
  ...fields,
});
const makeTextQuestion = (title: Words, fields: Doc = {}) => ({ type: 4, title, ...fields });
const required = { optional: 0 };

const aboutVisitor = [
  makeTextQuestion(['Your company', '您的公司'], { ...required, sessionName: 'companyName' }),
  makeTextQuestion(['Your name', '您的姓名'], { ...required, sessionName: 'userName' }),
];
const field = makeChoice(
  3,
  ['What do you install most?', '您最常安装的是什么？'],
  [
    ['Hotels', '酒店'],
    ['Offices', '办公室'],
    ['Homes', '住宅'],
  ],
  required,
);
const topics = makeChoice(
  2,
  ['What would you like to hear more about?', '您还想了解哪些内容？'],
  [
    ['Wi-Fi planning', 'Wi-Fi 规划'],
    ['Switches', '交换机'],
    ['Remote maintenance', '远程运维'],
  ],
  { optional: 1 },
);
const pace = makeChoice(
  1,
  ['How was the pace?', '节奏如何？'],
  [
    ['Too slow', '太慢'],
    ['Just right', '正好'],
    ['Too fast', '太快'],
  ],
  required,
);
const event = {
  type: 0,
  title: ['About the event: ', '关于本次活动：'],
  optional: 1,
  subQuestion: [pace, makeTextQuestion(['What was missing?', '还缺少什么？'], { optional: 1 })],
};

const stars = { show: true, type: 0, title: ['How did you like it?', '您的总体评价'], min: 1, max: 5, unit: 1 };
const scale = { show: true, type: 1, title: ['Would you recommend it?', '您会推荐吗？'], min: 0, max: 10, unit: 2 };
/**
 * Keeps all the properties of a scale, so a hidden score has the same shape as a visible one.
 */
const none = { ...stars, show: false };

const questionnairesByKind: Record<string, { data: Doc[]; score: Doc }> = {
  training: { data: [...aboutVisitor, field, event, topics], score: stars },
  meeting: { data: [...aboutVisitor, topics], score: scale },
  seminar: { data: [...aboutVisitor, topics, event], score: stars },
  kit: { data: [...aboutVisitor, field], score: none },
};

/**
 * Any array of exactly two strings counts as a pair, so a plain list of two strings in the data
 * would shrink to one of them. A `selection` is not affected, as its elements are arrays.
 */
const isWords = (value: unknown): value is Words =>
  Array.isArray(value) && value.length === 2 && value.every((element) => typeof element === 'string');

/** Returns a copy with each text in one language. */
const translate = (value: unknown, language: 0 | 1): unknown => {
  // Must come before the general array case, which would otherwise keep both languages.
  if (isWords(value)) return value[language];
  if (Array.isArray(value)) return value.map((element) => translate(element, language));
  if (typeof value !== 'object' || !value) return value;
  return Object.fromEntries(Object.entries(value).map(([name, element]) => [name, translate(element, language)]));
};

/**
 * An unknown `dir` gets the training questionnaire. Languages such as "zh-CN" select Chinese, all
 * others English. The result is a new copy, so changing it leaves the shared questions as they
 * are.
 */
export const questionnaireFor = (language = 'en', dir = ''): unknown =>
  translate(questionnairesByKind[dir] ?? questionnairesByKind.training, language.startsWith('zh') ? 1 : 0);
