"""The operations. Each returns JSON, a pair of media type and bytes, or a Reply."""
import base64
import secrets

import oauth
import shapes
import social
import tracks
from shapes import found, page
from web import Refusal, slow


def tell(request):
    return "text/plain; charset=utf-8", (
        "Here guitarists share presets and loops. To take part, open Voxari, and enter this address "
        f"under Settings, Account:\n\n{request.origin}\n").encode()


@slow
def sign_up(request):
    username = request.text("username", 320)
    if ":" in username:
        raise Refusal(400, "Basic authentication can't carry a colon in a name")
    password = request.text("password", 4096)
    columns = {"username": username, "email": request.text("email", 320),
               "full_name": request.text("full_name", 200)}
    is_social = "from_facebook" in request.fields
    if is_social:
        social.confirm(request.server.graph_host, password, columns)
    with request.store.transaction():
        if is_social and (returning := social.account_of(request.store, columns)):
            request.user = returning
            request.store.set_password(returning, password)
        elif request.store.user_named(username):
            raise Refusal(409, "the name is taken")
        else:
            request.user = request.store.add_user(password, **columns)
        if is_social:
            social.remember(request)
        return own_user(request)


def own_user(request):
    return [shapes.user(request, request.member())]


def other_user(request, user_id):
    request.member()
    return [shapes.user(request, user_id)]


def set_picture(request):
    user = request.member()
    jpeg = base64.b64decode(request.text("imagedata", 8 << 20))
    if not jpeg.startswith(b"\xff\xd8\xff"):
        raise Refusal(400, "not a JPEG picture")
    # A new name each time, so that no cache shows the old picture.
    request.store.one("UPDATE users SET picture_name=?, picture=? WHERE id=?",
                      secrets.token_hex(16) + ".jpg", jpeg, user)
    return shapes.user(request, user)


def picture(request, name):
    row = request.store.one("SELECT picture FROM users WHERE picture_name=?", name)
    return "image/jpeg", found(row)["picture"]


def whole_preset(request, preset_id):
    store = request.store
    shape = shapes.preset(request, preset_id)
    likes = store.all("SELECT user FROM likes WHERE preset=? ORDER BY rowid", shape["id"])
    comments = store.all("SELECT * FROM comments WHERE preset=? ORDER BY id", shape["id"])
    return shape | {
        "preset_data": store.one("SELECT preset_data FROM presets WHERE id=?", shape["id"])[0],
        "likes_list": [{"user": shapes.user(request, like["user"])} for like in likes],
        "comments_list": [shapes.comment(request, row) for row in comments]}


def share(request):
    text = request.text
    preset_id = request.store.insert(
        "presets", creator=request.member(), name=text("name", 200),
        description=text("description", 4000, False), category=text("category", 100, False),
        active_effects=text("active_effects", 4000, False),
        thumb_url=text("preset_thumb_url", 2000, False), preset_data=text("preset_data", 4 << 20))
    return whole_preset(request, preset_id)


def like(request):
    user = request.member()
    preset_id = shapes.preset(request, request.text("preset_id", 20))["id"]
    request.store.one("INSERT OR IGNORE INTO likes VALUES(?, ?)", preset_id, user)
    shape = shapes.preset(request, preset_id)
    return {"preset": {key: shape[key] for key in ("id", "num_likes", "user_liked")}}


def comment(request):
    user = request.member()
    preset_id = shapes.preset(request, request.text("preset_id", 20))["id"]
    new = request.store.insert("comments", preset=preset_id, user=user,
                               comment_text=request.text("comment_text", 4000))
    return shapes.comment(request, request.store.one("SELECT * FROM comments WHERE id=?", new))


def search(request, keyword):
    keyword = keyword.strip().casefold()
    if 0 < len(keyword) <= 60 and int(request.fields.get("page", 1)) == 1:
        request.store.one("INSERT INTO searches VALUES(?, 1) "
                          "ON CONFLICT(keyword) DO UPDATE SET count=count+1", keyword)
    return page(request, "instr(fold(p.name), ?) OR instr(fold(p.description), ?) "
                         "OR instr(fold(u.full_name), ?)", keyword, keyword, keyword)


def keywords(request):
    rows = request.store.all("SELECT keyword FROM searches ORDER BY count DESC, keyword LIMIT 20")
    return [dict(row) for row in rows]


def featured_lists(request):
    return [dict(row, thumb_url="") for row in request.store.all("SELECT * FROM featured")]


def featured_list(request, list_id):
    row = found(request.store.one("SELECT id FROM featured WHERE id=?", list_id))
    return page(request, "p.featured=?", row["id"])


ROUTES = [
    ("GET", "/", tell),
    ("PUT", "/api/user/", sign_up),
    ("GET", "/api/user/", own_user),
    ("GET", "/api/user/([^/]+)/", other_user),
    ("PUT", "/api/user_image/", set_picture),
    ("GET", "/pictures/([^/]+)", picture),
    ("GET", "/api/preset/", page),
    ("GET", "/api/preset/([^/]+)/", whole_preset),
    ("GET", "/api/popular_preset/", lambda r: page(r, order="num_likes DESC, p.id DESC")),
    ("GET", "/api/featured_preset/", lambda r: page(r, "p.featured IS NOT NULL")),
    ("GET", "/api/featured_preset/([^/]+)/", featured_list),
    ("GET", "/api/featured_preset_list/", featured_lists),
    ("GET", "/api/preset_category/([^/]+)/", lambda r, name: page(r, "p.category=?", name)),
    ("GET", "/api/preset_search/([^/]*)/", search),
    ("GET", "/api/search_keyword/", keywords),
    ("PUT", "/api/save_preset/", share),
    ("PUT", "/api/preset_like/", like),
    ("PUT", "/api/preset_comment/", comment),
    ("GET", "/oauth/authorize", oauth.ask),
    ("POST", "/oauth/authorize", oauth.authorize),
    ("POST", "/oauth/token", oauth.token),
    ("POST", "/tracks", tracks.upload),
    ("GET", "/tracks/([^/]+)", tracks.play),
    ("GET", "/tracks/([^/]+)/([^/]+)", tracks.play),
]
