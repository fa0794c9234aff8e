-- An order stays used when its player has gone.
CREATE TABLE orders (
  id TEXT PRIMARY KEY, pid TEXT REFERENCES players ON DELETE SET NULL, pack TEXT NOT NULL, granted TEXT NOT NULL, at INTEGER NOT NULL) WITHOUT ROWID;
CREATE INDEX ordersByPlayer ON orders (pid);
