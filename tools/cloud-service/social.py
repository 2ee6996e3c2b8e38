"""Accounts of players who log in with another provider, whose token is their password."""
import argparse
import http.client
import json
import urllib.parse

from web import Refusal


def graph_address(text):
    """As in Voxari: a name means HTTPS, and plain HTTP is for this machine only."""
    url = urllib.parse.urlsplit((text if "://" in text else "https://" + text).rstrip("/"))
    is_local = url.scheme == "http" and url.hostname in ("127.0.0.1", "::1")
    if not url.hostname or not (url.scheme == "https" or is_local):
        raise argparse.ArgumentTypeError("give a name, or http://127.0.0.1:PORT")
    return url


def email_of(graph, token):
    """None if the provider refuses the token. Redirects aren't followed."""
    kind = http.client.HTTPSConnection if graph.scheme == "https" else http.client.HTTPConnection
    connection = kind(graph.netloc, timeout=10)
    try:
        connection.request("GET", graph.path + "/me?fields=email",
                           headers={"Authorization": "Bearer " + token})
        reply = connection.getresponse()
        if reply.status in (400, 401, 403):
            return None
        if reply.status == 200:
            return json.loads(reply.read(1 << 20)).get("email")
    except (OSError, http.client.HTTPException, ValueError, AttributeError):
        pass
    finally:
        connection.close()
    raise Refusal(502, "the provider doesn't answer")


def confirm(graph, token, columns):
    if not graph:
        raise Refusal(403, "this service has no social log-in")
    email = columns["email"]
    if columns["username"] != email.replace("@", "_") or email_of(graph, token) != email:
        raise Refusal(401, "the token is not that of this e-mail address")


def account_of(store, columns):
    """Never one that was made with a password. Two addresses can make the same user name."""
    row = store.one("SELECT id FROM users JOIN social_users ON user=id "
                    "WHERE username=? AND email=?", columns["username"], columns["email"])
    return row and row["id"]


def remember(request):
    """Other players fetch the picture, so it must lie with the provider."""
    picture = request.text("profile_thumb_url", 2000, False)
    if not picture.startswith(request.server.graph_host.geturl() + "/"):
        picture = ""
    request.store.one("INSERT OR REPLACE INTO social_users VALUES(?, ?)", request.user, picture)
