/** How a picture lies in its frame: enlarged from the middle, then shifted. */
export interface Zoom {
  scale: number;
  x: number;
  y: number;
}

export interface Point {
  x: number;
  y: number;
}

export const WHOLE: Zoom = {scale: 1, x: 0, y: 0};
const MOST = 5;

/** Follows one finger or two from where they went down; what lies between them stays between them. */
export function follow(
  start: Zoom,
  from: Point[],
  to: Point[],
  frame: {width: number; height: number},
): Zoom {
  const scale = within(start.scale * (spread(to) / spread(from)), 1, MOST);
  const centre = {x: frame.width / 2, y: frame.height / 2};
  const [before, now] = [middle(from), middle(to)];
  const growth = scale / start.scale;
  const reach = {x: centre.x * (scale - 1), y: centre.y * (scale - 1)};
  return {
    scale,
    x: within(now.x - centre.x - growth * (before.x - centre.x - start.x), -reach.x, reach.x),
    y: within(now.y - centre.y - growth * (before.y - centre.y - start.y), -reach.y, reach.y),
  };
}

function spread([a, b]: Point[]): number {
  return a && b ? Math.max(1, Math.hypot(a.x - b.x, a.y - b.y)) : 1;
}

function middle(points: Point[]): Point {
  const [a, b = a] = points;
  return a && b ? {x: (a.x + b.x) / 2, y: (a.y + b.y) / 2} : {x: 0, y: 0};
}

function within(value: number, least: number, most: number): number {
  return Math.min(most, Math.max(least, value)) || 0;
}
