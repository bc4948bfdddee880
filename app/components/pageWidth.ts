import { createContext, useContext, useLayoutEffect } from 'react';
import { useWindowDimensions, type ViewStyle } from 'react-native';
import { space } from './theme';

const MAX_FORM_WIDTH = 720;
const MAX_CARDS_WIDTH = 1080;
const MIN_TWO_COLUMN_WIDTH = 760;

const middle = (maxWidth: number): ViewStyle => ({ width: '100%', maxWidth, alignSelf: 'center' });
const form = middle(MAX_FORM_WIDTH);
const cards = middle(MAX_CARDS_WIDTH);

/** Keeps a page, or a bar above or below it, as wide as what it holds wants to be. */
export const pageColumn = (isWide?: boolean): ViewStyle => (isWide ? cards : form);

/** For what is narrower than a page: a column, a sheet. */
export const PageWidth = createContext<number | undefined>(undefined);

/** How wide the page is, with the room at its sides. On a phone that is the window's width. */
export const usePageWidth = (isWide?: boolean): number => {
  const { width } = useWindowDimensions();
  return useContext(PageWidth) ?? Math.min(width, isWide ? MAX_CARDS_WIDTH : MAX_FORM_WIDTH);
};

/** How wide each of two columns is, counted like a page; undefined where there is room for one only. */
export const useColumnWidth = (): number | undefined => {
  const { width } = useWindowDimensions();
  return width < MIN_TWO_COLUMN_WIDTH ? undefined : (Math.min(width, MAX_CARDS_WIDTH) - space.m) / 2 + space.l;
};

/** Gives a screen the whole window, and returns what takes it back. */
export const WholeWindow = createContext<() => () => void>(() => () => {});

/** For a screen that keeps its content to a column by itself, so that its bars reach from side to side. */
export const useWholeWindow = () => {
  const take = useContext(WholeWindow);
  useLayoutEffect(() => take(), [take]);
};
