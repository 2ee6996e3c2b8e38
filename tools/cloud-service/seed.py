"""Fills an empty service from preset files."""
import sys
from xml.etree import ElementTree


def seed(store, folder):
    with store.transaction():
        if store.one("SELECT 1 FROM presets"):
            return
        # Without a user name nobody can log in as this author.
        author = store.insert("users", full_name="Voxari")
        for file in sorted(folder.glob("*.VoxariPreset")):
            try:
                add(store, author, file.read_text(encoding="utf-8"))
            except (ElementTree.ParseError, OSError, UnicodeError) as error:
                print(f"{file} is left out: {error}", file=sys.stderr)


def add(store, author, text):
    root = ElementTree.fromstring(text)
    category = root.get("category", "")
    featured = None
    if category:
        store.one("INSERT OR IGNORE INTO featured(title) VALUES(?)", category)
        featured = store.one("SELECT id FROM featured WHERE title=?", category)["id"]
    active = [fx.get("descriptor", "") for fx in root.iter("Fx") if fx.get("active") == "true"]
    store.insert("presets", creator=author, name=root.get("name", ""), category=category,
                 description=root.get("description", ""), active_effects=",".join(active),
                 featured=featured, preset_data=text)
