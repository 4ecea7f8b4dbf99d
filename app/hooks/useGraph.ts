/*
 * Gives components the graph's selected range and view along with its actions. The history itself
 * isn't selected, so new data alone causes no render.
 */
import { setSelectedRange, setSelectedView, updateGraphData } from '../actions/wallet/graphActions.ts';
import { useActions } from './useActions.ts';
import { useSelector } from './useSelector.ts';

export const useGraph = () => ({
  ...useSelector(({ wallet: { graph } }) => ({
    selectedRange: graph.selectedRange,
    selectedView: graph.selectedView,
  })),
  ...useActions({ setSelectedRange, setSelectedView, updateGraphData }),
});
