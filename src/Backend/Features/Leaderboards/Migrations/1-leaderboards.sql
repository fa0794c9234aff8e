-- What players have made in the season that they last took part in. Rows go when the season's results are written down.
CREATE TABLE boardPoints (
  pid TEXT NOT NULL REFERENCES players ON DELETE CASCADE, board TEXT NOT NULL, season INTEGER NOT NULL, country TEXT NOT NULL,
  points INTEGER NOT NULL, at INTEGER NOT NULL, PRIMARY KEY (pid, board)) WITHOUT ROWID;
CREATE INDEX boardPointsBySeason ON boardPoints (board, season, country, points);
