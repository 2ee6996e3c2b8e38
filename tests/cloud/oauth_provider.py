"""An outside service on oauthlib: it demands PKCE, answers "me" and takes tracks.

The player at the browser is given by "account" (JSON) in the query of the authorisation; without
it he says no. /revoke ends all tokens. Prints its address."""
import email.policy
import http.server
import json
import os
import types
import urllib.parse

from oauthlib import oauth2

os.environ["OAUTHLIB_INSECURE_TRANSPORT"] = "1"
SECRETS = {"social": None, "audio": "a+b&c=d %41"}
codes, tokens = {}, {}


def yes(*_, **__):
    return True


class Validator(oauth2.RequestValidator):
    is_pkce_required = validate_response_type = validate_scopes = validate_grant_type = yes

    def validate_client_id(self, client_id, request):
        return client_id in SECRETS

    def validate_redirect_uri(self, client_id, uri, request):
        return uri == "DedevEzi://oauth2" if client_id == "audio" else uri.startswith("http://127.0.0.1:")

    def get_default_scopes(self, client_id, request):
        return []

    def save_authorization_code(self, client_id, code, request):
        codes[code["code"]] = request

    def authenticate_client(self, request):
        request.client = types.SimpleNamespace(client_id=request.client_id)
        return request.client_secret == SECRETS[request.client_id]

    def validate_code(self, client_id, code, client, request):
        return code in codes

    def get_code_challenge(self, code, request):
        return codes[code].code_challenge

    def get_code_challenge_method(self, code, request):
        return codes[code].code_challenge_method

    def confirm_redirect_uri(self, client_id, code, uri, client, request):
        return uri == codes[code].redirect_uri

    def save_bearer_token(self, token, request):
        tokens[token["access_token"]] = codes[request.code].account

    def invalidate_authorization_code(self, client_id, code, request):
        del codes[code]


provider = oauth2.WebApplicationServer(Validator())


class Handler(http.server.BaseHTTPRequestHandler):
    def log_message(self, *_):
        pass

    def do_GET(self):
        body = self.rfile.read(int(self.headers.get("Content-Length", 0)))
        headers, text, status = self.operate("http://127.0.0.1" + self.path, body)
        self.send_response(status)
        for name, value in (headers | {"Content-Length": len(text or "")}).items():
            self.send_header(name, value)
        self.end_headers()
        self.wfile.write((text or "").encode())

    do_POST = do_GET

    def operate(self, uri, body):
        url = urllib.parse.urlsplit(uri)
        query = dict(urllib.parse.parse_qsl(url.query))
        if url.path == "/oauth/authorize":
            scopes, asked = provider.validate_authorization_request(uri)
            assert asked["code_challenge_method"] == "S256"
            assert scopes == (["public_profile", "email"] if asked["client_id"] == "social" else [])
            if "account" not in query:
                refusal = oauth2.AccessDeniedError(state=asked["state"])
                return {"Location": refusal.in_uri(asked["redirect_uri"])}, "", 302
            return provider.create_authorization_response(
                uri, scopes=scopes, credentials={"account": json.loads(query["account"])})
        if url.path == "/oauth/token":
            return provider.create_token_response(uri, "POST", body.decode(), dict(self.headers))
        if url.path == "/revoke":
            tokens.clear()
        account = tokens.get(self.headers.get("Authorization", "").removeprefix("Bearer "))
        if account is None:
            return {}, "{}", 401
        if url.path == "/me":
            fields = query["fields"].split(",")
            return {}, json.dumps({key: account[key] for key in account if key in fields}), 200
        form = email.message_from_bytes(
            f"Content-Type: {self.headers['Content-Type']}\r\n\r\n".encode() + body,
            policy=email.policy.HTTP)
        sent = {part.get_param("name", header="Content-Disposition"): part.get_payload(decode=True)
                for part in form.iter_parts()}
        link = "https://example.org/{}/{}/{}".format(
            sent["track[sharing]"].decode(), sent["track[title]"].decode(), len(sent["track[asset_data]"]))
        return {}, json.dumps({"permalink_url": link, "secret_uri": link + "/secret",
                               "uri": "https://example.org/7", "user": account}), 201


server = http.server.ThreadingHTTPServer(("127.0.0.1", 0), Handler)
print(f"http://127.0.0.1:{server.server_port}", flush=True)
server.serve_forever()
