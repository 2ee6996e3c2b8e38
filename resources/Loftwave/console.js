// The script of all three console pages. What comes from the service is only ever set as text.
"use strict";

const PAGE_SIZE = 25;
const NETWORK_ISSUE = "Preset Sharing encountered network issue. Please check your network connection.";

let bridge;
let setup;              // the reply to "init"
let credential = null;
let user = {};          // {name, picture}
let view = {};          // what is shown; a reply to an earlier view is dropped
let chosen = 0;         // counts taps on presets: only the last one counts

// The bridge

function send(command, param) {
    return new Promise((done) => bridge.send(JSON.stringify({ command, param }), (reply) => done(reply && JSON.parse(reply))));
}
const tell = (message) => send("alert", { message });
const trace = (message, param) => send("trace", { message, param });

const waiting = new Map();
let requests = Date.now() % 1e9;     // so that no answer to an earlier page fits
function load(request) {
    return new Promise((done) => {
        waiting.set(++requests, done);
        bridge.load(requests, JSON.stringify(request));
    });
}

// The service

const hasId = (record) => ["number", "string"].includes(typeof record?.id);
// With a space, "." and ".." are words and not steps in the path.
const segment = (text) => encodeURIComponent(text).replace(/^\.\.?$/, "$&%20").replace(/[!'()*]/g, (c) => "%" + c.charCodeAt(0).toString(16).toUpperCase());
const first = (value) => Array.isArray(value) ? value[0] : value;
const isUser = (value) => hasId(first(value));

// A 200 whose value doesn't fit counts as no reply. With a form it writes.
async function ask(path, fits, { form, as = credential } = {}) {
    const { status, text } = await load({ url: setup.host + path, method: form ? "PUT" : "GET", form, credential: as });
    if (status !== 200) return { status };
    try {
        const value = JSON.parse(text);
        return fits(value) ? { status, value } : { status: 0 };
    } catch {
        return { status: 0 };
    }
}

// Asks again while the service is busy and the view stays. Null once it has gone.
async function askForView(path, fits) {
    const asking = view;
    send("showLoading");
    for (let pauseMs = 200; ; pauseMs = Math.min(2 * pauseMs, 30000)) {
        const reply = await ask(path, fits);
        if (asking !== view) return null;
        if (reply.status !== 503 || document.hidden) {
            send("hideLoading");
            return reply;
        }
        await new Promise((done) => setTimeout(done, pauseMs));
    }
}

const failure = (status) => status === 401 ? "Log In failed! Please check username and password" : NETWORK_ISSUE;

const pictures = new Map();
async function showPicture(url, place) {
    if (!url || typeof url !== "string") return;
    if (!pictures.has(url)) pictures.set(url, load({ picture: url }));
    const { status, text } = await pictures.get(url);
    if (status !== 200) return pictures.delete(url);
    const image = make("img", { src: text, alt: "", onload: () => place.replaceChildren(image) });
}

// Elements

function make(tag, properties, ...children) {
    const element = Object.assign(document.createElement(tag), properties);
    element.append(...children);
    return element;
}
const button = (text, onclick, className = "") => make("button", { type: "button", className, onclick }, String(text));
const field = (name, placeholder, type = "text") => make("input", { name, placeholder, type, autocomplete: "off", spellcheck: false });
function form(className, submit, ...children) {
    const onsubmit = (event) => {
        event.preventDefault();
        submit(Object.fromEntries(new FormData(event.target)));
    };
    return make("form", { className, onsubmit }, ...children);
}

const nav = make("nav"), main = make("main");

function show(tab, again, ...children) {
    view = { tab, again };
    send("hideLoading");
    showTabs();
    main.replaceChildren(...children);
    main.scrollTop = 0;
}

function showTabs() {
    const tabs = { Latest: Loftwave.gotoHomePage, Featured: showFeatured, Popular: showPopular, Styles: showCategories,
                   Search: showSearch, Account: showAccount };
    nav.replaceChildren(...Object.entries(tabs).map(([tab, open]) => {
        const place = make("i"), isAccount = tab === "Account";
        if (isAccount) showPicture(user.picture, place);
        return make("button", { className: tab === view.tab ? "on" : "", onclick: () => open() },
                    place, make("span", {}, isAccount && !credential ? "Log In" : tab));
    }));
}

// Presets

const count = (number, word) => `${Number(number) || 0} ${word}${Number(number) === 1 ? "" : "s"}`;

function presetRow(preset) {
    const profile = preset.creator?.userprofile ?? {};
    const name = String(preset.name ?? ""), author = String(profile.full_name ?? "");
    const picture = make("div", { className: "picture" }, [...name][0] ?? "");
    const feedback = make("div", { className: "feedback" });
    const heart = button("Like", () => like(preset, showLikes));
    function showLikes() {
        feedback.textContent = `${count(preset.num_likes, "like")} · ${count(preset.num_comments, "comment")}`;
        heart.classList.toggle("on", Boolean(preset.user_liked));
    }
    const texts = make("div", { className: "texts" }, make("div", { className: "name" }, name),
                       make("div", {}, String(preset.description ?? "")), feedback);
    const row = make("div", { className: "preset" },
        make("button", { className: "about", onclick: () => preview(preset, row) }, picture, texts),
        button(author, () => showArtist(author), "author"), heart, button("Save to…", () => store(preset)));
    showLikes();
    showPicture(preset.thumb_url || profile.profile_thumb_url, picture);
    return row;
}

// Lists come without the presets' XML.
async function wholePreset(preset) {
    const tap = ++chosen, reply = await askForView(`preset/${segment(preset.id)}/`, hasId);
    if (!reply || tap !== chosen) return null;
    if (reply.status !== 200) tell(failure(reply.status));
    return reply.value;
}

async function preview(preset, row) {
    const whole = await wholePreset(preset);
    if (!whole) return;
    send("preview", { data: whole.preset_data });
    for (const other of main.children) other.classList.toggle("heard", other === row);
}

async function store(preset) {
    const whole = await wholePreset(preset);
    if (whole) send("categorize", { id: String(whole.id), data: whole });
}

async function like(preset, showLikes) {
    if (!credential) return Loftwave.showLoginPage();
    if (preset.user_liked) return;
    const before = { user_liked: false, num_likes: preset.num_likes };
    Object.assign(preset, { user_liked: true, num_likes: Number(preset.num_likes) + 1 });
    showLikes();
    const reply = await ask("preset_like/", (value) => hasId(value?.preset), { form: { preset_id: preset.id } });
    Object.assign(preset, reply.value?.preset ?? before);
    showLikes();
    if (![200, 401].includes(reply.status)) tell(failure(reply.status));     // 401: the program tells that he was logged out
}

// Lists

function showFailure(status, again) {
    const notice = make("p", {}, failure(status), make("p", {}, button("Try again", () => { notice.remove(); again(); }, "next")));
    main.append(notice);
}

// Adds a page to the view, and a button for the next one.
async function addPage(path, page = 1, seen = new Set()) {
    const reply = await askForView(`${path}?page=${page}&page_size=${PAGE_SIZE}`, Array.isArray);
    if (!reply) return;
    if (reply.status !== 200) return showFailure(reply.status, () => addPage(path, page, seen));
    addPresets(reply.value, seen);
    if (reply.value.length >= PAGE_SIZE) addMore(() => addPage(path, page + 1, seen));
}

function addPresets(presets, seen) {
    for (const preset of presets.filter(hasId)) {
        if (!seen.has(String(preset.id))) main.append(presetRow(preset));
        seen.add(String(preset.id));
    }
    if (seen.size === 0) main.append(make("p", {}, "No presets here."));
}

function addMore(next) {
    const more = button("More", () => { more.remove(); next(); });
    main.append(more);
}

function showList(tab, path, ...heads) {
    show(tab, () => showList(tab, path, ...heads), ...heads);
    addPage(path);
}

// What the program has fetched ahead serves once.
function takeAhead(key) {
    const ahead = setup[key];
    delete setup[key];
    return ahead;
}

function showPopular() {
    const ahead = takeAhead("popular")?.presets, seen = new Set();
    if (!ahead) return showList("Popular", "popular_preset/");
    show("Popular", showPopular);
    addPresets(ahead, seen);
    if (ahead.length >= 10) addMore(() => addPage("popular_preset/", 1, seen));
}

const tiles = (buttons) => make("div", { className: "tiles" }, ...buttons);
const heading = (text) => make("h2", {}, String(text));

async function showFeatured() {
    show("Featured", showFeatured);
    const ahead = takeAhead("featured")?.featured_preset_list;
    const reply = ahead ? { status: 200, value: ahead } : await askForView("featured_preset_list/", Array.isArray);
    if (!reply) return;
    if (reply.status !== 200) return showFailure(reply.status, showFeatured);
    const open = (list) => showList("Featured", `featured_preset/${segment(list.id)}/`, heading(list.title));
    const lists = reply.value.filter(hasId);
    main.append(lists.length ? tiles(lists.map((list) => button(list.title, () => open(list)))) : make("p", {}, "No presets here."));
}

function showCategories() {
    show("Styles", showCategories, tiles(setup.categories.map((name) => button(name, () => Loftwave.gotoCategory(name)))));
}

function searchLine(keyword) {
    const entry = Object.assign(field("keyword", "Name, description or author"), { value: keyword });
    return form("line", (typed) => search(typed.keyword.trim()), entry, make("button", {}, "Search"));
}

function search(keyword) {
    if (!keyword) return showSearch();
    trace("search_presets", { keyword });
    showList("Search", `preset_search/${segment(keyword)}/`, searchLine(keyword));
}

async function showSearch() {
    show("Search", showSearch, searchLine(""));
    main.querySelector("input").focus();
    const words = ((await askForView("search_keyword/", Array.isArray))?.value ?? []).map((entry) => entry?.keyword);
    main.append(tiles(words.filter((word) => typeof word === "string").map((word) => button(word, () => search(word)))));
}

function showArtist(artist) {
    if (!artist) return;
    trace("viewArtist", { artist });
    showList(view.tab, `preset_search/${segment(artist)}/`, heading(artist));
}

// The account

const usernameOf = (email) => email.trim().replaceAll("@", "_");

function showAccount() {
    if (!credential) return Loftwave.showLoginPage();
    const logOut = () => {
        send("clearLoggedInCredential");
        Loftwave.clearCredential();
    };
    show("Account", showAccount, make("div", { className: "form" }, heading(`Logged in as: ${user.name ?? ""}`),
                                      button("Share a preset", Loftwave.showSharePage), button("Log Out", logOut)));
}

function showForm(title, submit, other, ...fields) {
    const social = setup.social ? [button(setup.social, () => send("fbLogin"))] : [];
    const done = make("button", { className: "next" }, title);
    show("Account", showAccount, form("form", submit, heading(title), ...fields, other, done, ...social));
    fields[0].focus();
}

async function enter(as, signUpForm) {
    const asking = view;
    send("showLoading");
    const { status, value } = await ask("user/", isUser, signUpForm ? { form: signUpForm, as: null } : { as });
    if (asking !== view) return;
    send("hideLoading");
    if (signUpForm && [400, 409].includes(status)) return tell("Email is already registered! Please log in directly.");
    if (status !== 200) return tell(failure(status));
    adopt(as);
    adoptUser(value);
    send("setLoggedInCredential", { ...as, fullname: user.name });
    Loftwave.gotoHomePage();
}

function logIn({ email, password }) {
    const username = usernameOf(email).replaceAll(" ", "");
    username ? enter({ username, password }) : tell(failure(401));
}

function signUp({ email, name, password, again }) {
    const fault = [
        [!email.trim(), "Please enter E-Mail address!"],
        [!name.trim(), "Please enter full name!"],
        [!password, "Please enter password!"],
        [!again, "Please enter password confirmation!"],
        [!email.includes("@"), "Please enter valid email address!"],
        [password !== again, "Password confirmation is not the same as password! Please enter the password again."],
    ].find(([applies]) => applies);
    if (fault) return tell(fault[1]);
    const as = { username: usernameOf(email), password };
    enter(as, { ...as, full_name: name.trim(), email: email.trim() });
}

// The lists that were fetched ahead tell the likes of the account before.
function adopt(next) {
    if (view.tab) takeAhead("popular");
    credential = next;
    user = {};
}

function adoptUser(reply) {
    const profile = first(reply).userprofile;
    user = { name: String(profile?.full_name ?? ""), picture: profile?.profile_thumb_url };
    view.again === showAccount ? showAccount() : showTabs();
}

async function fetchCredential() {
    const stored = await send("loggedInCredential");
    adopt(stored.username ? stored : null);
    if (!credential) return;
    ask("user/", isUser).then((reply) => reply.value && credential === stored && adoptUser(reply.value));
}

// What the program calls.
window.Loftwave = {
    answer(number, status, text) {
        waiting.get(number)?.({ status, text });
        waiting.delete(number);
    },
    clearCredential() {
        adopt(null);
        view.again?.();
    },
    async loggedInCredential() {
        if (!setup) return;
        await fetchCredential();
        view.again?.();
    },
    updateUserImage(url) {
        user.picture = url;
        showTabs();
    },
    showLoginPage() {
        showForm("Log In", logIn, button("Sign Up", Loftwave.showSignupPage),
                 field("email", "E-Mail"), field("password", "Password", "password"));
    },
    showSignupPage() {
        showForm("Sign Up", signUp, button("Log In", Loftwave.showLoginPage), field("email", "E-Mail"), field("name", "Full name"),
                 field("password", "Password", "password"), field("again", "Password again", "password"));
    },
    showSharePage() {
        show("Account", showAccount, make("p", {}, "Under Chain, hold the place of a preset, switch on Share and save it."));
    },
    gotoCategory(category) {
        trace("gotoCategory", { category });
        showList("Styles", `preset_category/${segment(category)}/`, heading(category));
    },
    gotoHomePage() {
        trace("gotoHomePage");
        showList("Latest", "preset/");
    },
};

// The player may have shared a preset since he left.
document.addEventListener("visibilitychange", () => {
    if (!document.hidden && view.tab === "Latest" && main.scrollTop === 0) view.again();
});

new QWebChannel(qt.webChannelTransport, async (channel) => {
    bridge = channel.objects.bridge;
    setup = await send("init");
    const sheet = new CSSStyleSheet();
    sheet.replaceSync(setup.style);
    document.adoptedStyleSheets = [sheet];
    document.body.append(nav, main);
    await fetchCredential();
    send("loftwaveConsoleReady");
    Loftwave.gotoHomePage();
});
