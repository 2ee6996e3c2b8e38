"""All that the service keeps: one SQLite file, and a folder of tracks."""
import concurrent.futures
import contextlib
import hashlib
import hmac
import os
import sqlite3
import threading

SCHEMA = """
CREATE TABLE IF NOT EXISTS users(id INTEGER PRIMARY KEY, username TEXT UNIQUE, email TEXT,
    full_name TEXT, salt BLOB, hash BLOB, picture_name TEXT UNIQUE, picture BLOB);
CREATE TABLE IF NOT EXISTS presets(id INTEGER PRIMARY KEY, creator INTEGER, name TEXT,
    description TEXT, category TEXT, active_effects TEXT DEFAULT '', thumb_url TEXT DEFAULT '',
    featured INTEGER, created_on TEXT DEFAULT CURRENT_TIMESTAMP, preset_data TEXT);
CREATE TABLE IF NOT EXISTS likes(preset INTEGER, user INTEGER, PRIMARY KEY(preset, user));
CREATE TABLE IF NOT EXISTS comments(id INTEGER PRIMARY KEY, preset INTEGER, user INTEGER,
    comment_text TEXT, created_on TEXT DEFAULT CURRENT_TIMESTAMP);
CREATE INDEX IF NOT EXISTS comments_of_preset ON comments(preset);
CREATE TABLE IF NOT EXISTS featured(id INTEGER PRIMARY KEY, title TEXT UNIQUE);
CREATE TABLE IF NOT EXISTS searches(keyword TEXT PRIMARY KEY, count INTEGER);
CREATE TABLE IF NOT EXISTS social_users(user INTEGER PRIMARY KEY, thumb_url TEXT);
CREATE TABLE IF NOT EXISTS codes(hash BLOB PRIMARY KEY, user INTEGER, challenge TEXT, ends REAL);
CREATE TABLE IF NOT EXISTS tokens(hash BLOB PRIMARY KEY, user INTEGER);
CREATE TABLE IF NOT EXISTS tracks(id INTEGER PRIMARY KEY, user INTEGER, title TEXT, secret TEXT);
"""


# A hash takes 16 MB, which the thread keeps: only these few work them out, and the others wait.
HASHING = concurrent.futures.ThreadPoolExecutor(4)


def hashed(password, salt):
    return HASHING.submit(hashlib.scrypt, password.encode(), salt=salt, n=1 << 14, r=8, p=1).result()


class Store:
    def __init__(self, folder):
        folder.mkdir(mode=0o700, parents=True, exist_ok=True)
        self.tracks = folder / "tracks"
        self.tracks.mkdir(mode=0o700, exist_ok=True)
        file = folder / "cloud.sqlite"
        file.touch(mode=0o600)
        self.lock = threading.RLock()
        self.db = sqlite3.connect(file, check_same_thread=False)
        self.db.row_factory = sqlite3.Row
        self.db.create_function("fold", 1, str.casefold, deterministic=True)
        self.db.execute("PRAGMA journal_mode=WAL")
        self.db.executescript(SCHEMA)

    @contextlib.contextmanager
    def transaction(self):
        with self.lock, self.db:
            yield

    def all(self, sql, *values):
        return self.db.execute(sql, values).fetchall()

    def one(self, sql, *values):
        return self.db.execute(sql, values).fetchone()

    def insert(self, table, **columns):
        """Table and column names are the code's own, never a client's."""
        marks = ",".join("?" * len(columns))
        sql = f"INSERT INTO {table}({','.join(columns)}) VALUES({marks})"
        return self.db.execute(sql, list(columns.values())).lastrowid

    def add_user(self, password, **columns):
        salt = os.urandom(16)
        return self.insert("users", salt=salt, hash=hashed(password, salt), **columns)

    def set_password(self, user, password):
        salt = os.urandom(16)
        self.one("UPDATE users SET salt=?, hash=? WHERE id=?", salt, hashed(password, salt), user)

    def user_named(self, username):
        """Capitals don't matter, unless older data has names that differ in nothing else."""
        return self.one("SELECT id, salt, hash FROM users WHERE username=? COLLATE NOCASE "
                        "ORDER BY username=? DESC", username, username)

    def authenticate(self, username, password):
        """The user's id, or None. An unknown name takes as long as a wrong password."""
        with self.lock:
            user = self.user_named(username)
        given = hashed(password, user["salt"] if user else bytes(16))
        return user["id"] if user and hmac.compare_digest(given, user["hash"]) else None
