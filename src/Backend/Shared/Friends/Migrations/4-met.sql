-- How many games two players have played against each other, the smaller id first.
CREATE TABLE met (
  pid TEXT NOT NULL REFERENCES players ON DELETE CASCADE, other TEXT NOT NULL REFERENCES players ON DELETE CASCADE, games INTEGER NOT NULL,
  PRIMARY KEY (pid, other)) WITHOUT ROWID;
CREATE INDEX metByOther ON met (other);
