import type { Rectangle, Size } from '#desktop/platform/interfaces/windows';

export interface StoredBounds extends Partial<Rectangle> {
  isMaximized?: boolean;
}

const smallestLoginSide = 720;

export function defaultSize(workArea: Size, percent: number, isLoginType = false): Size {
  const side = (available: number) => {
    const length = (available * percent) / 100;
    return isLoginType ? Math.max(Math.round(length), smallestLoginSide) : length;
  };
  return { width: side(workArea.width), height: side(workArea.height) };
}

/** The stored rectangle while it lies on some display. A bare size asks for a centred window. */
export function restoredBounds(
  stored: StoredBounds | undefined,
  fallback: Size,
  workAreas: Rectangle[],
): Size | Rectangle {
  if (stored?.x === undefined || stored.y === undefined) return fallback;
  const { x, y } = stored;
  const width = stored.width || fallback.width;
  const height = stored.height || fallback.height;
  const isVisible = workAreas.some(
    (area) => x < area.x + area.width && x + width > area.x && y < area.y + area.height && y + height > area.y,
  );
  if (!isVisible) return fallback;
  return x && y ? { x, y, width, height } : { width, height };
}
