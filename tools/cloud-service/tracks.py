"""Uploaded audio files. A track's link is the file itself, which browsers play."""
import hmac
import mmap
import os
import re
import secrets
import tempfile
import urllib.parse

import multipart
import oauth
from shapes import found
from web import Refusal, Reply, as_json, streamed

MOST_TRACK_BYTES = 100 << 20
FORM_BYTES = 1 << 16

# By the file's first bytes. What the client claims could make a web page of an upload.
KINDS = [
    (rb"....ftyp", "audio/mp4", ".m4a"),
    (rb"RIFF....WAVE", "audio/wav", ".wav"),
    (rb"fLaC", "audio/flac", ".flac"),
    (rb"OggS", "audio/ogg", ".ogg"),
    (rb"ID3|\xff[\xe0-\xff]", "audio/mpeg", ".mp3"),
    (rb"", "application/octet-stream", ""),
]


@streamed
def upload(request):
    request.user = oauth.bearer(request)
    with tempfile.TemporaryFile(dir=request.store.tracks) as spool:
        spool.writelines(request.chunks(MOST_TRACK_BYTES + FORM_BYTES))
        spool.flush()
        with mmap.mmap(spool.fileno(), 0, access=mmap.ACCESS_READ) as body:
            parts = multipart.parts(body, request.headers.get_boundary())
            audio = parts.pop("track[asset_data]", slice(0, 0))
            request.fields = {name: body[where].decode() for name, where in parts.items()
                              if where.stop - where.start < FORM_BYTES}
            return keep(request, body, audio)


def keep(request, body, audio):
    store, title = request.store, request.text("track[title]", 200)
    sharing = request.fields.get("track[sharing]")
    if sharing not in ("public", "private") or audio.stop <= audio.start:
        raise Refusal(400, "track[sharing] or track[asset_data] is missing")
    if audio.stop - audio.start > MOST_TRACK_BYTES:
        raise Refusal(413, "more than 100 MB")
    secret = secrets.token_urlsafe(24) if sharing == "private" else ""
    with tempfile.NamedTemporaryFile(dir=store.tracks) as file, memoryview(body) as view:
        file.write(view[audio])
        file.flush()
        os.fsync(file.fileno())
        with store.transaction():
            track = store.insert("tracks", user=request.user, title=title, secret=secret)
            (store.tracks / str(track)).unlink(missing_ok=True)  # left by a crash
            os.link(file.name, store.tracks / str(track))
            name = store.one("SELECT username FROM users WHERE id=?", request.user)["username"]
    uri = f"{request.origin}/tracks/{track}"
    link = f"{uri}/{secret}" if secret else uri
    return as_json({"permalink_url": link, "secret_uri": link if secret else "", "uri": uri,
                    "user": {"username": name}}, 201)


def wanted_range(header, size):
    """Browsers seek with "Range" (RFC 9110). None stands for the whole file."""
    asked = re.fullmatch(r"bytes=(\d*)-(\d*)", header)
    if not asked or asked.groups() == ("", ""):
        return None
    first, last = asked.groups()
    if not first:
        return range(max(0, size - int(last)), size)
    return range(int(first), min(size, int(last) + 1) if last else size)


def chunks_of(path, span):
    with open(path, "rb") as file:
        file.seek(span.start)
        for at in span[::1 << 16]:
            yield file.read(min(1 << 16, span.stop - at))


def play(request, track_id, secret=""):
    track = request.store.one("SELECT * FROM tracks WHERE id=?", track_id)
    found(track if track and hmac.compare_digest(secret.encode(), track["secret"].encode()) else None)
    path = request.store.tracks / str(track["id"])
    size, head = path.stat().st_size, b"".join(chunks_of(path, range(12)))
    kind, ending = next(row[1:] for row in KINDS if re.match(row[0], head, re.DOTALL))
    name = urllib.parse.quote(track["title"] + ending, safe="")
    headers = {"Accept-Ranges": "bytes", "Content-Disposition": f"inline; filename*=UTF-8''{name}"}
    span = wanted_range(request.headers.get("Range", ""), size)
    if span is None:
        return Reply(200, kind, chunks_of(path, range(size)), size, headers)
    if not span:
        return Reply(416, "text/plain", [], headers={"Content-Range": f"bytes */{size}"})
    headers["Content-Range"] = f"bytes {span.start}-{span.stop - 1}/{size}"
    return Reply(206, kind, chunks_of(path, span), len(span), headers)
