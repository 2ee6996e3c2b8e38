"""Rows of the database as the JSON that clients get."""
import re

from web import Refusal

PRESETS = """SELECT p.id, p.creator, p.name, p.description, p.category, p.active_effects,
    p.thumb_url, p.created_on,
    (SELECT count(*) FROM likes WHERE preset=p.id) AS num_likes,
    (SELECT count(*) FROM comments WHERE preset=p.id) AS num_comments,
    EXISTS(SELECT 1 FROM likes WHERE preset=p.id AND user=?) AS user_liked
    FROM presets p JOIN users u ON u.id=p.creator """


def found(row):
    if row is None:
        raise Refusal(404, "unknown id")
    return row


def picture_address(request, name):
    return f"{request.origin}/pictures/{name}"


def own_picture(request, address):
    """Whoever sees a preset fetches its picture, so a member can't name one that lies elsewhere."""
    name = re.fullmatch(r"https?://[^/]+/pictures/(\w+\.jpg)", address)
    return picture_address(request, name[1]) if name else ""


def user(request, user_id):
    row = found(request.store.one(
        "SELECT id, username, full_name, picture_name, thumb_url "
        "FROM users LEFT JOIN social_users ON user=id WHERE id=?", user_id))
    picture = row["thumb_url"] or ""
    if row["picture_name"]:
        picture = picture_address(request, row["picture_name"])
    shape = {"id": row["id"],
             "userprofile": {"full_name": row["full_name"], "profile_thumb_url": picture}}
    if row["id"] == request.user:  # it is made of the e-mail address, so only he gets it
        shape["username"] = row["username"]
    return shape


def comment(request, row):
    shape = {key: row[key] for key in ("id", "comment_text", "created_on")}
    return shape | {"user": user(request, row["user"])}


def entry(request, row):
    return dict(row, creator=user(request, row["creator"]), user_liked=bool(row["user_liked"]),
                thumb_url=own_picture(request, row["thumb_url"]))


def preset(request, preset_id):
    return entry(request, found(request.store.one(PRESETS + "WHERE p.id=?", request.user, preset_id)))


def page(request, where="1", *values, order="p.id DESC"):
    number, size = int(request.fields.get("page", 1)), int(request.fields.get("page_size", 25))
    if number < 1 or not 1 <= size <= 100:
        raise Refusal(400, "page counts from 1, and page_size goes from 1 to 100")
    rows = request.store.all(f"{PRESETS} WHERE {where} ORDER BY {order} LIMIT ? OFFSET ?",
                             request.user, *values, size, (number - 1) * size)
    return [entry(request, row) for row in rows]
