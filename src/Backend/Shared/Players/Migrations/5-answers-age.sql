-- When each was given. The oldest are deleted after a day.
CREATE TABLE agingAnswers (
  id INTEGER PRIMARY KEY, pid TEXT NOT NULL REFERENCES players ON DELETE CASCADE, at INTEGER NOT NULL, path TEXT NOT NULL, request TEXT NOT NULL, answer TEXT NOT NULL,
  UNIQUE (pid, path, request));
INSERT INTO agingAnswers SELECT id, pid, unixepoch() * 1000, path, request, answer FROM answers;
DROP TABLE answers;
ALTER TABLE agingAnswers RENAME TO answers;
