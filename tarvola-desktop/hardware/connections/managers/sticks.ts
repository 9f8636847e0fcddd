/** The device ids of the plugged sticks, kept by the USB manager. The first of a kind is the one in use. */
export const Sticks: Record<'bluetooth' | 'rf', number[]> = { bluetooth: [], rf: [] };
