-- What has been on, and when: it stays so whatever the content says later.
CREATE TABLE turns (
  kind TEXT NOT NULL, number INTEGER NOT NULL, name TEXT NOT NULL, place INTEGER NOT NULL, begins TEXT NOT NULL, since TEXT NOT NULL, until TEXT NOT NULL,
  PRIMARY KEY (kind, number)) WITHOUT ROWID;
