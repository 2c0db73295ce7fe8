// The game tells its language: "?locale=de_DE".
const locale = new URLSearchParams(location.search).get('locale') ?? navigator.language;
document.documentElement.lang = locale.startsWith('de') ? 'de' : 'en';
document.title = 'Pellora · ' + document.querySelector(`main[lang=${document.documentElement.lang}] h1`).textContent;
