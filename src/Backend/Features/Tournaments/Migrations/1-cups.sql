-- Tournaments that somebody has entered, until all of their prizes are written down.
CREATE TABLE cups (id TEXT PRIMARY KEY, state TEXT NOT NULL) WITHOUT ROWID;
