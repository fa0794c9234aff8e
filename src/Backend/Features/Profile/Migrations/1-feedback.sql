-- What players think of the game, with the version that they know. Rating: 1 to 5 stars.
CREATE TABLE feedback (
  id INTEGER PRIMARY KEY AUTOINCREMENT, pid TEXT NOT NULL REFERENCES players ON DELETE CASCADE, at INTEGER NOT NULL,
  rating INTEGER NOT NULL, text TEXT NOT NULL, version TEXT NOT NULL);
CREATE INDEX feedbackByPlayer ON feedback (pid);
