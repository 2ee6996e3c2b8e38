"""OAuth 2 with authorisation code (RFC 6749) and PKCE (RFC 7636), for uploading tracks."""
import base64
import hashlib
import hmac
import secrets
import time
import urllib.parse

from web import Refusal, Reply, as_json, slow

REDIRECT = "DedevEzi://oauth2"
CODE_SECONDS = 300
PRIVATE = {"Cache-Control": "no-store", "X-Frame-Options": "DENY"}

# The form has no action: it goes to the page's own address, with the query.
PAGE = """<!DOCTYPE html><html lang="en"><meta charset="utf-8"><title>Log in</title>
<meta name="viewport" content="width=device-width, initial-scale=1">
<style>body {font: 18px sans-serif; max-width: 22em; margin: 2em auto; padding: 0 1em}
input, button {font: inherit; box-sizing: border-box; width: 100%%; padding: .6em; margin: .3em 0 1em}
</style><h1>Let Voxari upload your loops</h1><p>%s</p><form method="post">
<label>E-mail<input name="email" autocomplete="username" inputmode="email" required autofocus></label>
<label>Password<input name="password" type="password" required></label><button>Log in</button>
<button name="deny" value="1" formnovalidate>Cancel</button></form>
<p>No account yet? Sign up in Voxari, under Settings, Account.</p></html>"""


def digest(text):
    return hashlib.sha256(text.encode()).digest()


def form(status, text):
    return Reply(status, "text/html; charset=utf-8", [(PAGE % text).encode()], headers=PRIVATE)


def check_redirect(request):
    if request.fields.get("redirect_uri", "").lower() != REDIRECT.lower():
        raise Refusal(400, "invalid_request")


def challenge_of(request):
    check_redirect(request)
    fields = request.fields
    if fields.get("response_type") != "code" or fields.get("code_challenge_method") != "S256":
        raise Refusal(400, "invalid_request")
    return request.text("code_challenge", 128)


def send_back(request, **answer):
    query = urllib.parse.urlencode(answer | {"state": request.text("state", 500, False)})
    return Reply(302, "text/plain", [], headers=PRIVATE | {"Location": f"{REDIRECT}?{query}"})


def ask(request):
    challenge_of(request)
    return form(200, "Log in with your account on this service.")


@slow
def authorize(request):
    challenge, store = challenge_of(request), request.store
    if "deny" in request.fields:
        return send_back(request, error="access_denied")
    name = request.text("email", 320, False).replace("@", "_").replace(" ", "")
    user = store.authenticate(name, request.text("password", 4096, False))
    if user is None:
        return form(401, "<b>Wrong e-mail address or password.</b>")
    code = secrets.token_urlsafe(32)
    with store.transaction():
        store.one("DELETE FROM codes WHERE ends<?", time.time())
        store.insert("codes", hash=digest(code), user=user, challenge=challenge,
                     ends=time.time() + CODE_SECONDS)
    return send_back(request, code=code)


def token(request):
    check_redirect(request)
    if request.fields.get("grant_type") != "authorization_code":
        raise Refusal(400, "unsupported_grant_type")
    store, code = request.store, digest(request.text("code", 500))
    proof = base64.urlsafe_b64encode(digest(request.text("code_verifier", 128))).rstrip(b"=")
    grant = store.one("SELECT * FROM codes WHERE hash=? AND ends>?", code, time.time())
    if not grant or not hmac.compare_digest(proof, grant["challenge"].encode()):
        raise Refusal(400, "invalid_grant")
    access = secrets.token_urlsafe(32)
    store.one("DELETE FROM codes WHERE hash=?", code)
    store.insert("tokens", hash=digest(access), user=grant["user"])
    return as_json({"access_token": access, "token_type": "Bearer"}, headers=PRIVATE)


def bearer(request):
    """The user whose token the request carries."""
    scheme, _, access = request.headers.get("Authorization", "").partition(" ")
    with request.store.transaction():
        row = request.store.one("SELECT user FROM tokens WHERE hash=?", digest(access))
    if scheme.lower() != "bearer" or not row:
        raise Refusal(401, "invalid_token")
    return row["user"]
