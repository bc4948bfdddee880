/*
 * Serves an installer's questionnaire together with the answers he gave earlier, and takes new
 * answers. The questions are constant texts in two languages, while the answers lie in the
 * account's documents as an array in the order of the questions. Reading merges the two by
 * position. The order must therefore be the same in both languages, and moving a question would
 * attach stored answers to another one.
 */
import { Refusal, route } from '../routes';
import type { Doc } from '../world';

/** Questions to an installer about his work: one of each type, a group, and one that depends on another. */
const texts: Record<string, Doc> = {
  en: {
    title: 'Tell us about your work',
    hint: 'It takes a minute, and shows you what fits.',
    list: [
      {
        type: 1,
        title: 'What do you do most?',
        optional: 0,
        iconName: 'briefcase',
        selection: ['I install networks', 'I look after networks', 'I sell devices'],
      },
      {
        type: 1,
        title: 'Do you work for others?',
        optional: 0,
        iconName: 'account-multiple',
        selection: ['For customers', 'Only for my own company'],
      },
      {
        type: 2,
        title: 'Where do you build?',
        optional: 0,
        iconName: 'map-marker',
        selection: ['Hotels', 'Offices', 'Schools', 'Homes'],
        ifChooseQIndex: 1,
        ifChoose: 2,
      },
      {
        type: 3,
        title: 'How many networks a year?',
        optional: 0,
        iconName: 'chart-line',
        selection: ['Up to 10', '11 to 50', 'More than 50'],
      },
      {
        type: 0,
        title: 'Your company',
        iconName: 'domain',
        subQuestion: [
          { type: 4, title: 'Its name', optional: 0 },
          { type: 4, title: 'What could we do better?' },
        ],
      },
    ],
  },
  zh: {
    title: '介绍一下您的工作',
    hint: '只需一分钟，我们将为您推荐合适的内容。',
    list: [
      {
        type: 1,
        title: '您主要从事什么工作？',
        optional: 0,
        iconName: 'briefcase',
        selection: ['网络安装', '网络运维', '设备销售'],
      },
      {
        type: 1,
        title: '您是否为客户服务？',
        optional: 0,
        iconName: 'account-multiple',
        selection: ['为客户服务', '只为本公司'],
      },
      {
        type: 2,
        title: '您在哪些场所建网？',
        optional: 0,
        iconName: 'map-marker',
        selection: ['酒店', '办公室', '学校', '住宅'],
        ifChooseQIndex: 1,
        ifChoose: 2,
      },
      {
        type: 3,
        title: '每年建设多少个网络？',
        optional: 0,
        iconName: 'chart-line',
        selection: ['10 个以内', '11 至 50 个', '50 个以上'],
      },
      {
        type: 0,
        title: '您的公司',
        iconName: 'domain',
        subQuestion: [
          { type: 4, title: '公司名称', optional: 0 },
          { type: 4, title: '我们有哪些可以改进的地方？' },
        ],
      },
    ],
  },
};

/**
 * Pairs questions and answers by index. A group gets no `answers` field itself: its entry is an
 * array for its own questions, so the function calls itself. With ['a', 'b', 'c', 'd', ['e', 'f']]
 * the company's name gets 'e'. If the entry is undefined, the default `[]` applies and each
 * question inside gets null.
 */
const withAnswers = (list: Doc[], answers: unknown[] = []): Doc[] =>
  list.map((question, index) =>
    question.subQuestion
      ? { ...question, subQuestion: withAnswers(question.subQuestion, answers[index] as unknown[]) }
      : { ...question, answers: answers[index] ?? null },
  );

route('GET', '/service/api/internationalRegister/profile', ({ account, query }) => {
  // Takes the list out of the texts, so that title and hint pass unchanged. A language that has no
  // texts gets the English ones.
  const { list, ...words } = texts[query.language ?? ''] ?? (texts.en as Doc);
  return { ...words, list: withAnswers(list, account.documents.profileAnswers) };
});

route('PUT', '/service/api/internationalRegister/profile', ({ account, body }) => {
  // Counts top-level entries only, so five are needed, with the group as one. A missing `answers`
  // is refused too, since undefined is not 5.
  if (body.answers?.length !== texts.en?.list.length) throw new Refusal(1003, 'Each question needs its answer');
  account.documents.profileAnswers = body.answers;
  return {};
});
