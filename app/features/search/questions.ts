/*
 * Holds the help questions and searches them on the device, without a request. `getQuestions`
 * looks up the texts, and `questionEngine` compares them with the first word, ignoring hyphens on
 * both sides. Results open the Faq screen with the question's index.
 */
import { I18n } from '#/core/text/I18n';
import { searchTextOf } from '#/core/text/searchTextOf';
import { plainText } from '#/core/text/unbroken';
import { firstWord, type SearchEngine } from './SearchItem';

/**
 * The position in this list becomes the question's `index`, so reordering changes which question
 * an index means.
 */
const keys: [question: string, answer: string][] = [
  ['qsNoBoktaNet', 'ansNoBoktaNet'],
  ['qsDevNum', 'ansDevNum'],
  ['qsResetDev', 'ansResrtDev'],
  ['qsOffline', 'ansOffline'],
  ['qsNotFind', 'ansNotFind'],
  ['qsHowLogin', 'ansHowLogin'],
  ['qsGetPermit', 'ansGetPermit'],
  ['qsOpenGPS', 'ansOpenGPS'],
  ['qsNetworkClash', 'ansNetworkClash'],
  ['qsManuConnect', 'ansManuConnect'],
  ['qsMagOther', 'ansMagOther'],
];

export const getQuestions = () =>
  keys.map(([question, answer], index) => ({
    index,
    question: I18n.t(`Faq.${question}`),
    answer: I18n.t(`Faq.${answer}`),
  }));

/** Lets "wifi" find "Wi-Fi". */
const unhyphened = (text: string) => searchTextOf(text).replaceAll('-', '');

/**
 * Searches the help questions, which are the class "robot". Those that contain the word themselves come before those
 * with the word in their answer.
 */
export const questionEngine: SearchEngine = async (words, limit) => {
  // Can become empty even if something was typed, for example "-".
  const word = unhyphened(firstWord(words));
  const holds = (text: string) => unhyphened(text).includes(word);
  // Every text contains the empty string, so an empty word has to be caught here or it would find
  // all questions.
  const questions = (word ? getQuestions() : []).map(({ index, question, answer }) => ({
    index,
    question: plainText(question),
    answer: plainText(answer),
  }));
  // The second filter leaves out what the first has found, so no question appears twice. The limit
  // applies to the joined list: with a limit of 3 and two hits in questions, one hit in an answer
  // still fits.
  const items = [
    ...questions.filter(({ question }) => holds(question)),
    ...questions.filter(({ question, answer }) => !holds(question) && holds(answer)),
  ]
    .slice(0, limit)
    .map(({ index, question, answer }) => ({
      name: question,
      details: answer,
      keywords: [],
      inputKeyword: words.join(' '),
      version: 1 as const,
      bigClass: 'robot',
      rstType: 'op' as const,
      rst: { openMode: 'local', link: 'Faq', params: { index }, picUrl: '', picMode: 'local' as const },
    }));
  return { success: true, bigClass: 'robot', items };
};
