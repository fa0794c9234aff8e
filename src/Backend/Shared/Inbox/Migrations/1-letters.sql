-- Each letter comes to a player once: its row stays when it's done.
CREATE TABLE letters (
  id INTEGER PRIMARY KEY AUTOINCREMENT, pid TEXT NOT NULL REFERENCES players ON DELETE CASCADE, name TEXT NOT NULL,
  letter TEXT NOT NULL, gift TEXT, until INTEGER NOT NULL, isNew INTEGER NOT NULL DEFAULT 1, isDone INTEGER NOT NULL DEFAULT 0,
  UNIQUE (pid, name));
