/*
 * Draws received and sent amounts as pairs of bars over time, with a balance line for a single
 * account. The data is first filled up along the time ticks; from these points come the two
 * scales, and all bars, lines, labels and the tooltip are placed through them. The pointer or the
 * arrow keys choose one point, which dims the others and opens GraphTooltip. The width is measured
 * from the element, so the first render works with 0.
 */
import { cx } from '@orvel/components';
import { useTranslation } from '@orvel/content';
import { scaleLinear, scaleLog } from 'd3-scale';
import { type KeyboardEvent, memo, type PointerEvent, useId, useLayoutEffect, useRef, useState } from 'react';
import { useGraph } from '../../hooks/useGraph.ts';
import type { GraphRange } from '../../tables/WALLET_CONSTANTS.ts';
import type { AggregatedGraphEntry } from '../../utils/graph/aggregateBalanceHistory.ts';
import { fillGraphGaps } from '../../utils/graph/fillGraphGaps.ts';
import {
  calcXDomain,
  getGraphYDomain,
  getSeriesMinMax,
  type ValueFn,
} from '../../utils/graph/graphDomains.ts';
import { HiddenPlaceholder } from '../common/HiddenPlaceholder.tsx';
import { XAxisTick, YAxisTick } from './axisTicks.tsx';
import { GraphTooltip } from './GraphTooltip.tsx';
import styles from './TransactionsGraph.module.css';

interface Props {
  data: AggregatedGraphEntry[];
  selectedRange: GraphRange;
  xTicks: number[];
  localCurrency: string;
  /** Of one account: its graph is in its coin and has a balance line. Without it the graph is in the currency. */
  symbol?: string;
  /** The account's balance, for a range without transactions. */
  balance?: string;
}

/**
 * Both the vertical scale and the foot of the bars use this height, so they have to change
 * together.
 */
const HEIGHT = 250;
const X_LABEL_WIDTH = 76;
const Y_TICKS = 5;
/**
 * Also the least height of a bar, so that a tiny amount stays visible.
 */
const RADIUS = 2;
const KEY_STEPS: Record<string, number> = { ArrowLeft: -1, ArrowRight: 1 };

/** Counted from the end, so that the last one stays. */
const thinOut = <Item,>(items: Item[], most: number) => {
  const step = Math.ceil(items.length / Math.max(most, 1));
  return items.filter((_, index) => (items.length - 1 - index) % step === 0);
};

/**
 * Needs a minimum above 0. From 0.05 to 200 the exponents run from -1 to 2, giving 0.1, 1, 10 and
 * 100; from 2 to 5 there is none and the list is empty. Parsing the text '1e-1' yields exactly the
 * number written 0.1, without rounding from a calculation.
 */
const powersOfTen = ([min, max]: [number, number]) => {
  const first = Math.ceil(Math.log10(min));
  return Array.from({ length: Math.floor(Math.log10(max)) - first + 1 }, (_, i) => Number(`1e${first + i}`));
};

/**
 * Draws upwards from the base line and rounds the two upper corners only. A bar 1 wide gets a
 * radius of 0.5, so its corners never overlap.
 */
const GraphBar = ({ x, top, width, fill }: { x: number; top: number; width: number; fill: string }) => {
  const radius = Math.min(RADIUS, width / 2);
  // SVG counts y downwards: a top of 249.5 is raised to 248, which leaves a height of 2.
  const y = Math.min(top, HEIGHT - RADIUS);
  return (
    <path
      fill={fill}
      d={`M${x} ${HEIGHT}V${y + radius}q0 ${-radius} ${radius} ${-radius}h${width - 2 * radius}q${radius} 0 ${radius} ${radius}V${HEIGHT}z`}
    />
  );
};

/**
 * Measures in a layout effect, before the browser paints, so the render with width 0 isn't seen.
 * The observer then follows later changes in size until the component goes.
 */
const useWidth = () => {
  const ref = useRef<HTMLDivElement>(null);
  const [width, setWidth] = useState(0);
  useLayoutEffect(() => {
    const element = ref.current!;
    const observer = new ResizeObserver(() => setWidth(element.clientWidth));
    setWidth(element.clientWidth);
    observer.observe(element);
    return () => observer.disconnect();
  }, []);
  return [ref, width] as const;
};

/** Bars of what was received and sent. Floats only place things: every amount shown is the exact text. */
export const TransactionsGraph = memo(
  ({ data, selectedRange, xTicks, localCurrency, symbol, balance }: Props) => {
    const id = useId();
    const { translationString } = useTranslation();
    const { selectedView } = useGraph();
    const [plot, width] = useWidth();
    const [hoveredTime, setHoveredTime] = useState<number>();

    const getReceived: ValueFn = (point) => (symbol ? point.received : point.receivedFiat[localCurrency]);
    const getSent: ValueFn = (point) => (symbol ? point.sent : point.sentFiat[localCurrency]);
    // Rebuilt on each render. The hovered point is therefore remembered by its time and looked up
    // again, and it is gone once no point has that time.
    const points = fillGraphGaps(xTicks, data, balance);
    const hovered = points.find(({ time }) => time === hoveredTime);

    const isLog = selectedView === 'log';
    const minMax = getSeriesMinMax(points, getSent, getReceived, (point) => point.balance);
    const yDomain = getGraphYDomain(symbol ? 'crypto' : 'fiat', selectedView, minMax, balance);
    // The range is reversed because SVG's y grows downwards: the lowest value lies at HEIGHT.
    const yScale = (isLog ? scaleLog() : scaleLinear()).domain(yDomain).range([HEIGHT, 0]);
    // Raises values to the lower end of the domain. With a log domain from 0.01, an amount of 0 or
    // a missing one lands on the base line instead of at the logarithm of 0.
    const y = (value: string | number = 0) => yScale(Math.max(Number(value), yDomain[0]));
    // The log scale gets powers of ten, thinned out to 6 at most. For the linear one the count is
    // only a hint to d3.
    const yTicks = isLog ? thinOut(powersOfTen(yDomain), Y_TICKS + 1) : yScale.ticks(Y_TICKS);
    const x = scaleLinear(calcXDomain(xTicks, data, selectedRange), [0, width]);

    // The narrowest gap between neighbouring points, or the whole width with a single point. After
    // slice(1) the index refers to the previous point.
    const slot = Math.min(
      width,
      ...points.slice(1).map(({ time }, index) => x(time) - x(points[index]!.time)),
    );
    // Each point has two bars side by side, so 30% of the gap for each leaves 40% free. A gap of
    // 20 gives 6, one of 100 is capped at 16, and one of 2 is raised to 1.
    const barWidth = Math.max(Math.min(16, slot * 0.3), 1);

    const balanceLine = points.map((point) => [x(point.time), y(point.balance)]);
    // A single day has no line between its points: its balance is led to both edges.
    if (balanceLine.length === 1) {
      const level = balanceLine[0]![1]!;
      balanceLine.splice(0, 1, [0, level], [width, level]);
    }

    const hover = ({ clientX, currentTarget }: PointerEvent) => {
      // Turns the pointer's distance from the plot's left edge back into a time.
      const time = x.invert(clientX - currentTarget.getBoundingClientRect().left);
      // The nearest point wins, and the earlier of two equally near ones. toSorted works on a
      // copy, as points has to stay in order of time for the line and the arrow keys.
      setHoveredTime(points.toSorted((a, b) => Math.abs(a.time - time) - Math.abs(b.time - time))[0]?.time);
    };
    const step = ({ key }: KeyboardEvent) => {
      // Other keys have no entry and do nothing. The first arrow press selects the last point,
      // whichever arrow it is; at either end the lookup finds nothing and the selection stays.
      const by = KEY_STEPS[key];
      if (by)
        setHoveredTime((hovered ? (points[points.indexOf(hovered) + by] ?? hovered) : points.at(-1))?.time);
    };
    const leave = () => setHoveredTime(undefined);

    // The received bar ends at its point's x and the sent bar starts there. Gradient ids carry the
    // id of this instance, so several graphs on a page don't share them. The Set drops a tick
    // equal to the lower end of the domain, which would otherwise give two grid lines the same
    // key. The tooltip takes the smallest y of the three values, the highest spot on screen. A
    // width of 608 allows 608 / 76 - 1 = 7 time labels.
    return (
      <div className={styles.graph}>
        {/* biome-ignore lint/a11y/useSemanticElements: no form's fields are grouped here */}
        <div
          ref={plot}
          role="group"
          aria-label={translationString('TR_GRAPH_VIEW')}
          // biome-ignore lint/a11y/noNoninteractiveTabindex: the arrow keys go through the bars
          tabIndex={0}
          className={styles.plot}
          data-test="@graph/plot"
          onPointerMove={hover}
          onPointerLeave={leave}
          onKeyDown={step}
          onBlur={leave}
        >
          <HiddenPlaceholder intensity={7} className={styles.layer}>
            <svg width={width} height={HEIGHT} aria-hidden="true">
              {['GREEN', 'RED'].map((color) => (
                <linearGradient key={color} id={id + color} x2="0" y2="1">
                  <stop stopColor={`var(--GRADIENT_${color}_END)`} />
                  <stop offset="1" stopColor={`var(--GRADIENT_${color}_START)`} />
                </linearGradient>
              ))}
              {[...new Set([yDomain[0], ...yTicks])].map((tick) => (
                <line key={tick} className={styles.grid} x2={width} y1={y(tick)} y2={y(tick)} />
              ))}
              {points.map((point) => (
                <g
                  key={point.time}
                  className={cx(hovered && hovered !== point && styles.dimmed)}
                  data-test="@graph/point"
                >
                  {Number(getReceived(point)) > 0 && (
                    <GraphBar
                      x={x(point.time) - barWidth}
                      top={y(getReceived(point))}
                      width={barWidth}
                      fill={`url(#${id}GREEN)`}
                    />
                  )}
                  {Number(getSent(point)) > 0 && (
                    <GraphBar
                      x={x(point.time)}
                      top={y(getSent(point))}
                      width={barWidth}
                      fill={`url(#${id}RED)`}
                    />
                  )}
                </g>
              ))}
              {symbol && <polyline className={styles.balance} points={balanceLine.join(' ')} />}
              {symbol && hovered && (
                <circle className={styles.dot} cx={x(hovered.time)} cy={y(hovered.balance)} r={4} />
              )}
            </svg>
          </HiddenPlaceholder>
          <div aria-live="polite">
            {hovered && (
              <GraphTooltip
                point={hovered}
                groupBy={selectedRange.groupBy}
                localCurrency={localCurrency}
                symbol={symbol}
                x={x(hovered.time)}
                y={Math.min(y(getReceived(hovered)), y(getSent(hovered)), y(hovered.balance))}
                graphWidth={width}
              />
            )}
          </div>
        </div>
        <HiddenPlaceholder className={styles.yAxis}>
          {yTicks.map((tick) => (
            <span key={tick} style={{ top: y(tick) }} data-test="@graph/y-tick">
              <YAxisTick value={tick} symbol={symbol} localCurrency={localCurrency} />
            </span>
          ))}
        </HiddenPlaceholder>
        <div className={styles.xAxis}>
          {thinOut(xTicks, Math.floor(width / X_LABEL_WIDTH) - 1).map((tick) => (
            <span key={tick} style={{ left: x(tick) }}>
              <XAxisTick time={tick} range={selectedRange} />
            </span>
          ))}
        </div>
      </div>
    );
  },
);
