-- Who has had something from the programme's store that one can own only once.
CREATE TABLE referralWinners (id INTEGER PRIMARY KEY, pid TEXT NOT NULL REFERENCES players ON DELETE CASCADE, pack TEXT NOT NULL);
CREATE INDEX referralWinnersByPlayer ON referralWinners (pid);
