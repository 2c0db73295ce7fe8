// Line icons on a grid of 32; white, so that the client can tint them. Closed parts get a faint fill.
import { save } from './enamel.mjs';

/**
 * Both strings end up in one stroked path, so open has to start with an absolute M. Only closed
 * goes into the filled path, since SVG would fill an open line as though its ends were joined.
 * With an empty closed the fill is left out.
 */
const icon = (name, closed, open = '') => save(`icons/${name}`, `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 32 32" width="32" height="32">`
  + (closed && `<path d="${closed}" fill="#fff" fill-opacity=".28"/>`)
  + `<path d="${closed}${open}" fill="none" stroke="#fff" stroke-width="2.4" stroke-linecap="round" stroke-linejoin="round"/></svg>\n`);

// The door is filled; the arrow is open and gets only its stroke.
icon('logout', 'M18 5H8.5A2.5 2.5 0 0 0 6 7.5v17A2.5 2.5 0 0 0 8.5 27H18z', 'M13 16h14M22 11l5 5-5 5');
icon('login', 'M14 5h9.5A2.5 2.5 0 0 1 26 7.5v17A2.5 2.5 0 0 1 23.5 27H14z', 'M4 16h14M13 11l5 5-5 5');
icon('trash', 'M8 10h16l-1.2 15A2.2 2.2 0 0 1 20.6 27h-9.2a2.2 2.2 0 0 1-2.2-2z', 'M5 10h22M12.5 10V6.5h7V10M13.5 15v7M18.5 15v7');
// The lens is a closed circle too, but it stands in the second string, so it does not get a fill
// of its own over the body's.
icon('camera', 'M6.5 10h4L13 6.5h6L21.5 10h4A2.5 2.5 0 0 1 28 12.5v11a2.5 2.5 0 0 1-2.5 2.5h-19A2.5 2.5 0 0 1 4 23.5v-11A2.5 2.5 0 0 1 6.5 10z', 'M16 22a4.3 4.3 0 1 0 0-8.6 4.3 4.3 0 0 0 0 8.6z');
icon('eye', 'M3.5 16C7 10.5 11 8 16 8s9 2.5 12.5 8C25 21.5 21 24 16 24s-9-2.5-12.5-8z', 'M16 19.5a3.5 3.5 0 1 0 0-7 3.5 3.5 0 0 0 0 7z');
// Nothing is closed here, so the icon consists of strokes alone.
icon('eye-off', '', 'M6 6l20 20M12 8.8A12 12 0 0 1 16 8c5 0 9 2.5 12.5 8a21 21 0 0 1-3.5 4.2M21 23a12 12 0 0 1-5 1c-5 0-9-2.5-12.5-8A20 20 0 0 1 8.5 10.5M13.6 13.8a3.5 3.5 0 0 0 4.8 4.8');
// Two closed parts can share the first string: both note heads are filled.
icon('music', 'M9 27a4 4 0 1 0 0-8 4 4 0 0 0 0 8zM23 24a4 4 0 1 0 0-8 4 4 0 0 0 0 8z', 'M13 23V8l14-3v15');
icon('key', 'M11 22a6 6 0 1 0 0-12 6 6 0 0 0 0 12z', 'M17 16h11M24 16v5M20 16v3.5');
icon('backspace', 'M11 7h14.5A2.5 2.5 0 0 1 28 9.5v13a2.5 2.5 0 0 1-2.5 2.5H11l-7-9z', 'M15 12.5l7 7M22 12.5l-7 7');
icon('fullscreen', '', 'M5 12V5h7M20 5h7v7M27 20v7h-7M12 27H5v-7');
icon('copy', 'M12.5 11h12A1.5 1.5 0 0 1 26 12.5v13a1.5 1.5 0 0 1-1.5 1.5h-12a1.5 1.5 0 0 1-1.5-1.5v-13A1.5 1.5 0 0 1 12.5 11z', 'M7 21V7.5A1.5 1.5 0 0 1 8.5 6H21');
icon('link', '', 'M13.5 18.5l5-5M15 9.5l3-3a5.3 5.3 0 0 1 7.5 7.5l-3 3M17 22.5l-3 3A5.3 5.3 0 0 1 6.5 18l3-3');
icon('bolt', 'M18 4L7 18h8l-2 10 12-15h-8z');
