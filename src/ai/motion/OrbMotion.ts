/**
 * Moves the orb's parts after the pointer with a damped spring. Pointer events set only a target,
 * and a frame loop carries position and velocity towards it until both have settled. Pressing
 * scales the area through a CSS variable and may send a droplet back to the centre. `start` must
 * be called for any of this, and the function it returns ends listeners, timer and frames
 * together.
 */
const ORB_SPRING = 0.08;
/**
 * Share of the velocity kept per frame; below 1, so the swinging dies down.
 */
const ORB_DAMPING = 0.74;
const ORB_MAX_OFFSET = 90;

/** The side of the area that the pointer counts in, before any scaling. */
export const ORB_AREA = 220;

/**
 * Presses this close to the centre make no droplet.
 */
const DROPLET_DISTANCE = 30;
const DROPLET_MS = 900;
const SWELL_MS = 200;
/**
 * Distance and speed together must fall below this before the loop stops.
 */
const AT_REST = 0.05;

/** The parts that follow the pointer, and how far of the way. */
const FOLLOWERS = { attractor: 1, highlight: 0.45, glow: 0.3 } as const;

interface Point {
  readonly x: number;
  readonly y: number;
}

const CENTRE: Point = { x: 0, y: 0 };

/** Lets the orb answer the pointer. It writes to the elements themselves, and asks for frames only while it moves. */
export class OrbMotion {
  private target = CENTRE;
  private position = CENTRE;
  private velocity = CENTRE;
  /**
   * Holds the id of the requested frame; `step` sets it to null at rest, which lets the next move
   * start the loop again.
   */
  private frame: number | null = null;
  private swell: ReturnType<typeof setTimeout> | undefined;

  constructor(private readonly area: HTMLElement) {}

  /** Answers how to end it. */
  start(): () => void {
    const listening = new AbortController();
    const { signal } = listening;
    this.area.addEventListener('pointerenter', () => this.setHovered(true), { signal });
    this.area.addEventListener('pointermove', (event) => this.moveTo(this.offsetOf(event)), { signal });
    this.area.addEventListener('pointerleave', () => this.leave(), { signal });
    this.area.addEventListener('pointerdown', (event) => this.press(this.offsetOf(event)), { signal });
    this.area.addEventListener('pointerup', () => this.release(), { signal });
    // Aborting the one signal removes all five listeners.
    return () => {
      listening.abort();
      clearTimeout(this.swell);
      if (this.frame !== null) cancelAnimationFrame(this.frame);
    };
  }

  private setHovered(isHovered: boolean): void {
    this.area.toggleAttribute('data-hovered', isHovered);
    // A shorter duration would make the animations jump to another place.
    for (const animation of this.part('blob')?.getAnimations() ?? []) {
      // `getAnimations` can also list transitions, which are left at their own speed.
      if (animation instanceof CSSAnimation) animation.updatePlaybackRate(isHovered ? 2 : 1);
    }
  }

  /**
   * Also undoes a press whose pointer was lifted outside, where no `pointerup` arrives here.
   */
  private leave(): void {
    this.setHovered(false);
    this.setPress(1);
    this.moveTo(CENTRE);
  }

  private press({ x, y }: Point): void {
    this.setPress(0.88);
    if (Math.hypot(x, y) <= DROPLET_DISTANCE) return;
    const droplet = document.createElement('span');
    droplet.dataset.part = 'droplet';
    this.part('goo')?.append(droplet);
    // Starts under the pointer and flows to the centre while shrinking to a tenth.
    const flow = { translate: [`${x}px ${y}px`, '0 0'], scale: [1, 0.1], opacity: [1, 0] };
    droplet.animate(flow, { duration: DROPLET_MS, easing: 'ease-in' }).onfinish = () => droplet.remove();
  }

  /**
   * Swells a little past full size, then settles once the timer runs out.
   */
  private release(): void {
    this.setPress(1.05);
    this.swell = setTimeout(() => this.setPress(1), SWELL_MS);
  }

  private setPress(scale: number): void {
    // Without this, a new press within 200 ms of a release would be set back to full size by the
    // old timer.
    clearTimeout(this.swell);
    this.area.style.setProperty('--press', String(scale));
  }

  private moveTo({ x, y }: Point): void {
    // Shortens the offset to 90 at most and keeps its direction: (60, 80) is 100 long, so it
    // becomes (54, 72). At the centre the division gives Infinity, and the minimum makes that 1.
    const share = Math.min(1, ORB_MAX_OFFSET / Math.hypot(x, y));
    this.target = { x: x * share, y: y * share };
    // Requests a frame only if none is pending, so many pointer events still share one loop.
    this.frame ??= requestAnimationFrame(this.step);
  }

  /**
   * An arrow property, so `this` holds when the browser calls it. From rest with the target at 50,
   * the first frame moves 50 * 0.08 * 0.74 = 2.96.
   */
  private readonly step = (): void => {
    const pull = (axis: keyof Point) =>
      (this.velocity[axis] + (this.target[axis] - this.position[axis]) * ORB_SPRING) * ORB_DAMPING;
    this.velocity = { x: pull('x'), y: pull('y') };
    this.position = { x: this.position.x + this.velocity.x, y: this.position.y + this.velocity.y };

    const { x, y } = this.position;
    for (const [name, share] of Object.entries(FOLLOWERS)) {
      this.part(name)?.style.setProperty('translate', `${x * share}px ${y * share}px`);
    }
    // Speed has to count too, as the orb can pass right over its target while still swinging.
    const unrest = Math.hypot(this.target.x - x, this.target.y - y, this.velocity.x, this.velocity.y);
    this.frame = unrest < AT_REST ? null : requestAnimationFrame(this.step);
  };

  /** In the orb's own measures: it is mostly drawn smaller. */
  private offsetOf({ clientX, clientY }: PointerEvent): Point {
    // The measured box includes CSS scaling. In a box 60 px wide, a pointer 45 px from the left
    // gives (0.75 - 0.5) * 220 = 55.
    const { left, top, width, height } = this.area.getBoundingClientRect();
    return { x: ((clientX - left) / width - 0.5) * ORB_AREA, y: ((clientY - top) / height - 0.5) * ORB_AREA };
  }

  private part(name: string): HTMLElement | null {
    return this.area.querySelector(`[data-part="${name}"]`);
  }
}
