"""HTTP: routing, forms, Basic authentication and CORS."""
import base64
import errno
import http.server
import json
import re
import socket
import sqlite3
import sys
import urllib.parse

MOST_BODY_BYTES = 8 << 20
MOST_SKIPPED_BYTES = 128 << 20
# How HTTPS begins, and a fatal alert that the version isn't spoken (RFC 8446): read as a line of
# text, it would keep both sides waiting.
TLS_HELLO, TLS_REFUSAL = b"\x16", bytes((21, 3, 1, 0, 2, 2, 70))


class Refusal(Exception):
    def __init__(self, status, reason):
        super().__init__(reason)
        self.status = status


class Reply:
    """An answer other than JSON with status 200. The body is `length` bytes in chunks."""

    def __init__(self, status, kind, chunks, length=None, headers=None):
        self.status, self.kind, self.chunks, self.headers = status, kind, chunks, headers or {}
        self.length = sum(map(len, chunks)) if length is None else length


def as_json(value, status=200, headers=None):
    return Reply(status, "application/json", [json.dumps(value).encode()], headers=headers)


def slow(operation):
    """Marks an operation that waits for others. It makes its own, short transactions."""
    operation.is_slow = True
    return operation


def streamed(operation):
    """Marks an operation that checks who asks and reads the body by itself."""
    operation.is_streamed = True
    return slow(operation)


class Request:
    """What an operation gets: the form's and query's fields, and who asks (None for a guest)."""

    def __init__(self, handler):
        self.server, self.store, self.headers = handler.server, handler.server.store, handler.headers
        self.origin = f"{self.server.scheme}://{self.headers.get('Host', '')}"
        self.fields, self.user, self.unread, self.stream = {}, None, 0, handler.rfile

    def chunks(self, most_bytes):
        if self.unread > most_bytes:
            raise Refusal(413, f"more than {most_bytes >> 20} MB")
        while self.unread > 0:
            chunk = self.stream.read(min(self.unread, 1 << 16))
            if not chunk:
                raise Refusal(400, "the request was cut off")
            self.unread -= len(chunk)
            yield chunk

    def skip_body(self):
        """A client that is still sending would see a reset in place of the answer."""
        left = min(self.unread, MOST_SKIPPED_BYTES)
        while left > 0 and (chunk := self.stream.read(min(left, 1 << 16))):
            left -= len(chunk)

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
        self.answer(Reply(204, "text/plain", []))

    def do_GET(self):
        request = Request(self)
        try:
            result = self.operate(request)
        except Refusal as refusal:
            result = as_json({"error": str(refusal)}, refusal.status)
        except (ValueError, OverflowError):
            result = as_json({"error": "malformed request"}, 400)
        except (sqlite3.Error, OSError) as error:
            result = self.fault(error)
        request.skip_body()
        if isinstance(result, tuple):
            result = Reply(200, result[0], [result[1]])
        self.answer(result if isinstance(result, Reply) else as_json(result))

    do_PUT = do_POST = do_GET

    def fault(self, error):
        """What is wrong with the disk or the database. That a client went away is no fault."""
        is_full = getattr(error, "errno", 0) in (errno.ENOSPC, errno.EDQUOT) or "full" in str(error)
        if not is_full and not isinstance(error, sqlite3.Error):
            raise error
        print(f"a request failed: {error}", file=sys.stderr, flush=True)
        if is_full:
            return as_json({"error": "the service's disk is full"}, 507)
        return as_json({"error": "the service's database has failed"}, 500)

    def operate(self, request):
        request.unread = int(self.headers.get("Content-Length", 0))
        path, _, query = self.path.partition("?")
        operation, arguments = self.route(path)
        if not hasattr(operation, "is_streamed"):
            for form in query, b"".join(request.chunks(MOST_BODY_BYTES)).decode():
                request.fields.update(urllib.parse.parse_qsl(form, max_num_fields=100))
            request.user = self.user()
        if hasattr(operation, "is_slow"):
            return operation(request, *arguments)
        with self.server.store.transaction():
            return operation(request, *arguments)

    def route(self, path):
        for method, pattern, operation in self.server.routes:
            if found := method == self.command and re.fullmatch(pattern, path):
                return operation, map(urllib.parse.unquote, found.groups())
        raise Refusal(404, "no such operation")

    def user(self):
        scheme, _, encoded = self.headers.get("Authorization", "").partition(" ")
        if not scheme:
            return None
        name, _, password = base64.b64decode(encoded).decode().partition(":")
        user = self.server.store.authenticate(name, password)
        if user is None:
            raise Refusal(401, "wrong name or password")
        return user

    def answer(self, reply):
        self.send_response(reply.status)
        self.send_header("Content-Type", reply.kind)
        self.send_header("Content-Length", str(reply.length))
        for name, value in reply.headers.items():
            self.send_header(name, value)
        self.send_header("X-Content-Type-Options", "nosniff")
        self.send_header("Access-Control-Allow-Origin", "*")
        self.send_header("Access-Control-Allow-Methods", "GET, PUT, OPTIONS")
        self.send_header("Access-Control-Allow-Headers", "Authorization, Content-Type")
        self.end_headers()
        for chunk in reply.chunks:
            self.wfile.write(chunk)


class Server(http.server.ThreadingHTTPServer):
    request_queue_size = 64

    def __init__(self, address, routes, store, tls, graph_host):
        super().__init__(address, Handler)
        self.routes, self.store, self.tls, self.graph_host = routes, store, tls, graph_host
        self.scheme = "https" if tls else "http"

    def finish_request(self, request, client_address):
        """The handshake runs on the connection's own thread: a silent client holds up nobody."""
        try:
            request.settimeout(Handler.timeout)
            if not self.tls and request.recv(1, socket.MSG_PEEK) == TLS_HELLO:
                return request.sendall(TLS_REFUSAL)
            with self.tls.wrap_socket(request, server_side=True) if self.tls else request as peer:
                super().finish_request(peer, client_address)
        except OSError:
            pass  # the client went away, or only looked whether we listen
