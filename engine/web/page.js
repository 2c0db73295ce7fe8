// Runs in every document before the page's own scripts.
(() => {
    if (window.muteFromClient) return;
    let muted = false;
    const weak = [];
    const remember = (thing, apply) => { weak.push({ thing: new WeakRef(thing), apply }); apply(thing); };

    // Sound and video elements: the page still sees the state that it asked for.
    const media = HTMLMediaElement.prototype, own = Object.getOwnPropertyDescriptor(media, 'muted'), play = media.play;
    const asked = new WeakMap();
    const apply = element => own.set.call(element, muted || asked.get(element));
    const meet = element => {
        if (asked.has(element)) return;
        asked.set(element, own.get.call(element));
        remember(element, apply);
    };
    Object.defineProperty(media, 'muted', {
        ...own,
        get() { return asked.get(this) ?? own.get.call(this); },
        set(value) { meet(this); asked.set(this, !!value); apply(this); },
    });
    media.play = function () { meet(this); return play.call(this); };
    addEventListener('play', event => event.target instanceof HTMLMediaElement && meet(event.target), true);

    // Sound that the page computes: without an output its clock goes on.
    const direct = context => context.setSinkId ? context.setSinkId(muted ? { type: 'none' } : '').catch(() => { }) : muted ? context.suspend() : context.resume();
    window.AudioContext = class extends AudioContext {
        constructor(...options) { super(...options); remember(this, context => (muted || context.wasMuted) && direct(context, context.wasMuted = true)); }
    };

    Object.defineProperty(window, 'muteFromClient', {
        value: on => {
            muted = on;
            for (let i = weak.length - 1; i >= 0; i--) {
                const thing = weak[i].thing.deref();
                if (thing) weak[i].apply(thing); else weak.splice(i, 1);
            }
        },
    });

    // The browser's own dialogs would stop the page, and show in its picture.
    const tell = window.tellPlayer;
    window.alert = text => tell?.(String(text ?? ''));
    window.confirm = () => false;
    window.prompt = () => null;
    window.print = () => { };
    // The page keeps Tab for itself. Escape leads out of it, unless it closes something there. Who comes back plays, and presses no button that he has left.
    addEventListener('keydown', event => {
        if (event.key !== 'Escape' || event.defaultPrevented || document.querySelector(':modal')) return;
        document.activeElement?.blur();
        window.leaveToClient?.('');
    });
    // Lists that open in a window of their own would never be seen.
    addEventListener('DOMContentLoaded', () => {
        const style = document.createElement('style');
        style.textContent = 'select, ::picker(select) { appearance: base-select }';
        document.head?.prepend(style);
    });
})();
