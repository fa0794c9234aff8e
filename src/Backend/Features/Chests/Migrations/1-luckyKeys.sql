-- Used ones stay until the next day: a friend has only one a day to send.
CREATE TABLE luckyKeys (
  id INTEGER PRIMARY KEY, pid TEXT NOT NULL REFERENCES players ON DELETE CASCADE, sender TEXT REFERENCES players ON DELETE CASCADE,
  day INTEGER NOT NULL, isUsed INTEGER NOT NULL DEFAULT 0, UNIQUE (pid, sender, day));
CREATE INDEX luckyKeysBySender ON luckyKeys (sender, day);
