"""HTTP: routing, forms, Basic authentication and CORS."""
import base64
import http.server
import json
import re
import urllib.parse

MOST_BODY_BYTES = 8 << 20


class Refusal(Exception):
    def __init__(self, status, reason):
        super().__init__(reason)
        self.status = status


class Request:
    """What an operation gets: the form's or query's fields, and who asks (None for a guest)."""

    def __init__(self, store, origin, fields, user):
        self.store, self.origin, self.fields, self.user = store, origin, fields, user

    def member(self):
        if self.user is None:
            raise Refusal(401, "log in first")
        return self.user

    def text(self, key, longest, needed=True):
        value = self.fields.get(key, "")
        if (needed and not value.strip()) or len(value) > longest:
            raise Refusal(400, f"{key} is missing or too long")
        return value


class Handler(http.server.BaseHTTPRequestHandler):
    timeout = 30

    def log_message(self, *_):
        """Nothing is logged: addresses tell what players search for."""

    def do_OPTIONS(self):
        self.answer(204, "text/plain", b"")

    def do_GET(self):
        try:
            result = self.operate()
            status = 200
        except Refusal as refusal:
            status, result = refusal.status, {"error": str(refusal)}
        except (ValueError, OverflowError):
            status, result = 400, {"error": "malformed request"}
        if isinstance(result, tuple):
            self.answer(status, *result)
        else:
            self.answer(status, "application/json", json.dumps(result).encode())

    do_PUT = do_GET

    def operate(self):
        path, _, query = self.path.partition("?")
        form = self.body().decode() if self.command == "PUT" else query
        fields = dict(urllib.parse.parse_qsl(form, max_num_fields=100))
        for method, pattern, operation in self.server.routes:
            found = method == self.command and re.fullmatch(pattern, path)
            if found:
                origin = f"{self.server.scheme}://{self.headers.get('Host', '')}"
                request = Request(self.server.store, origin, fields, self.user())
                with self.server.store.transaction():
                    return operation(request, *map(urllib.parse.unquote, found.groups()))
        raise Refusal(404, "no such operation")

    def body(self):
        length = int(self.headers.get("Content-Length", 0))
        if not 0 <= length <= MOST_BODY_BYTES:
            # A client that is still sending would see a reset in place of the answer.
            left = min(length, 4 * MOST_BODY_BYTES)
            while left > 0 and (chunk := self.rfile.read(min(left, 1 << 16))):
                left -= len(chunk)
            raise Refusal(413, "more than 8 MB")
        body = self.rfile.read(length)
        if len(body) < length:
            raise Refusal(400, "the request was cut off")
        return body

    def user(self):
        scheme, _, encoded = self.headers.get("Authorization", "").partition(" ")
        if not scheme:
            return None
        name, _, password = base64.b64decode(encoded).decode().partition(":")
        user = self.server.store.authenticate(name, password)
        if user is None:
            raise Refusal(401, "wrong name or password")
        return user

    def answer(self, status, kind, body):
        self.send_response(status)
        self.send_header("Content-Type", kind)
        self.send_header("Content-Length", str(len(body)))
        self.send_header("X-Content-Type-Options", "nosniff")
        self.send_header("Access-Control-Allow-Origin", "*")
        self.send_header("Access-Control-Allow-Methods", "GET, PUT, OPTIONS")
        self.send_header("Access-Control-Allow-Headers", "Authorization, Content-Type")
        self.end_headers()
        self.wfile.write(body)


class Server(http.server.ThreadingHTTPServer):
    request_queue_size = 64

    def __init__(self, address, routes, store, tls):
        super().__init__(address, Handler)
        self.routes, self.store, self.tls = routes, store, tls
        self.scheme = "https" if tls else "http"

    def finish_request(self, request, client_address):
        """The handshake runs on the connection's own thread: a silent client holds up nobody."""
        try:
            request.settimeout(Handler.timeout)
            with self.tls.wrap_socket(request, server_side=True) if self.tls else request as peer:
                super().finish_request(peer, client_address)
        except OSError:
            pass  # the client went away, or only looked whether we listen
