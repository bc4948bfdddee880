import { createContext, useContext, useLayoutEffect } from 'react';
import { useWindowDimensions, type ViewStyle } from 'react-native';
import { space } from './theme';

const MAX_FORM_WIDTH = 720;
const MAX_CARDS_WIDTH = 1080;
const MIN_TWO_COLUMN_WIDTH = 760;

const centredColumn = (maxWidth: number): ViewStyle => ({ width: '100%', maxWidth, alignSelf: 'center' });
const formColumn = centredColumn(MAX_FORM_WIDTH);
const cardsColumn = centredColumn(MAX_CARDS_WIDTH);

/** Centres a page, or a bar above or below it, and limits its width. */
export const pageColumn = (isWide?: boolean): ViewStyle => (isWide ? cardsColumn : formColumn);

/** The width of a column or sheet, which is narrower than the page. */
export const PageWidth = createContext<number | undefined>(undefined);

/** Returns the page's width, with its margins. On a phone that is the window's width. */
export const usePageWidth = (isWide?: boolean): number => {
  const { width } = useWindowDimensions();
  return useContext(PageWidth) ?? Math.min(width, isWide ? MAX_CARDS_WIDTH : MAX_FORM_WIDTH);
};

/** Returns the width of each of two columns, with margins like a page, or undefined if there is room for only one. */
export const useColumnWidth = (): number | undefined => {
  const { width } = useWindowDimensions();
  return width < MIN_TWO_COLUMN_WIDTH ? undefined : (Math.min(width, MAX_CARDS_WIDTH) - space.m) / 2 + space.l;
};

/** Gives a screen the whole window until the returned function is called. */
export const WholeWindow = createContext<() => () => void>(() => () => {});

/** For a screen that limits its content's width itself, so that its bars reach from side to side. */
export const useWholeWindow = () => {
  const takeWindow = useContext(WholeWindow);
  useLayoutEffect(() => takeWindow(), [takeWindow]);
};
