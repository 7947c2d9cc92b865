/*
 * Checks the geometry behind the marks with numbers: from the size of a head to its distance, from
 * distance and place to inside or outside, and finally both together for one detected face.
 */
import { FaceLocation, calculateDistance, isInsideRoomBoundary, picture } from './face-location';

describe('FaceLocation', () => {
  it.each([
    [100, 100, 0.9534],
    [50, 50, 2.1223],
    [20, 20, 5.6289],
    [200, 200, 0.369],
    [0, 0, Infinity],
  ])('takes a head of %s by %s pixels to be %s m away', (width, height, metres) => {
    expect(calculateDistance(width, height)).toBeCloseTo(metres, 4);
  });

  const { width } = picture;
  // A quarter across the picture is an angle of 45 degrees, so 3 m away means about 2.12 m both
  // sideways and forward. That is within half of 5 m, but not within half of 4 m. The wall itself
  // counts as outside.
  it.each([
    ['straight ahead, within the depth', 0.95, width / 2, { width: 1, depth: 1 }, true],
    ['straight ahead, beyond it', 0.95, width / 2, { width: 6, depth: 0.9 }, false],
    ['at the edge of the picture, within half the width', 1.9, 0, { width: 4, depth: 1 }, true],
    ['on the wall', 2, width, { width: 4, depth: 1 }, false],
    ['between the two, within both', 3, width / 4, { width: 5, depth: 2.5 }, true],
    ['between the two, beside the room', 3, width / 4, { width: 4, depth: 2.5 }, false],
  ])('finds a head %s', (_where, distance, place, boundary, isInside) => {
    expect(isInsideRoomBoundary(distance, place, boundary)).toBe(isInside);
  });

  it('marks the head that the model has found', () => {
    const face = { coords: [0.25, 0.5, 0.3, 0.75], confidence: '0.50', time: 0 } as const;
    const location = new FaceLocation(face, { width: 6, depth: 6 });
    // The box is 64 by 90 pixels; the longer side plus 10 of padding gives 100.
    expect(location).toMatchObject({ center: 352, middle: 225, size: 100, isInside: true });
  });
});
