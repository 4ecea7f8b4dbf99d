/*
 * Offers the choice between a linear and a logarithmic scale in a dropdown, followed by the
 * options that the caller adds. The choice is stored through useGraph, where TransactionsGraph
 * reads it.
 */
import { Dropdown, SelectBar } from '@orvel/components';
import { Translation } from '@orvel/content';
import type { ComponentProps } from 'react';
import { useGraph } from '../../hooks/useGraph.ts';

/**
 * Derived from the props of Dropdown, so added options keep to the shape that it accepts.
 */
type Options = ComponentProps<typeof Dropdown>['items'][number]['options'];

/**
 * Holds no state itself: the selected view comes from useGraph and goes back there.
 */
const GraphScaleSelect = () => {
  const { selectedView, setSelectedView } = useGraph();
  return (
    <SelectBar
      options={[
        { value: 'linear', label: <Translation id="TR_GRAPH_LINEAR" /> },
        { value: 'log', label: <Translation id="TR_GRAPH_LOGARITHMIC" /> },
      ]}
      selectedOption={selectedView}
      onChange={setSelectedView}
    />
  );
};

/** The scale of all graphs, and further options below it. */
export const GraphViewMenu = ({ options = [] }: { options?: Options }) => (
  <Dropdown
    alignMenu="right"
    data-test="@graph/menu"
    items={[
      {
        key: 'view',
        label: <Translation id="TR_GRAPH_VIEW" />,
        options: [
          { key: 'graphView', label: <GraphScaleSelect />, noHover: true, callback: () => false },
          ...options,
        ],
      },
    ]}
  />
);
