-- Which form of some content each player was told last, and what stood there.
CREATE TABLE told (id INTEGER PRIMARY KEY, pid TEXT NOT NULL REFERENCES players ON DELETE CASCADE, name TEXT NOT NULL, version TEXT NOT NULL,
  at INTEGER NOT NULL);
CREATE INDEX toldByPlayer ON told (pid, name);
CREATE TABLE toldContents (version TEXT PRIMARY KEY, text TEXT NOT NULL) WITHOUT ROWID;
