-- As the back end kept players before it had migrations: one who plays at the moment, and one whose state is damaged.
CREATE TABLE players (
  pid TEXT PRIMARY KEY, token BLOB NOT NULL, name TEXT NOT NULL, avatar INTEGER NOT NULL, country TEXT NOT NULL, locale INTEGER NOT NULL,
  coins INTEGER NOT NULL CHECK (coins >= 0), cash INTEGER NOT NULL CHECK (cash >= 0), xp INTEGER NOT NULL,
  played INTEGER NOT NULL DEFAULT 0, won INTEGER NOT NULL DEFAULT 0, earnings INTEGER NOT NULL DEFAULT 0, captures INTEGER NOT NULL DEFAULT 0,
  logins INTEGER NOT NULL DEFAULT 0, created INTEGER NOT NULL, state TEXT NOT NULL DEFAULT '{}');
INSERT INTO players VALUES('2068409057',X'3c469e9d6c5875d37a43f353d4f88e61fcf812c66eee3457465a40b0da4153e0','Ada',7,'IN',0,4590,50,35,2,1,190,3,4,1758054130230,
  '{"lastBonus":20810,"lastLogin":1798054130,"deletionAt":4100214130272,"games":{"rules":{"1":{"1":2}},"won":{"1":1},"streak":1,"bestStreak":1}}');
INSERT INTO players VALUES('2068409058',X'00','Damaged',1,'',0,5000,50,0,0,0,0,0,1,1758054130230,'{"lastBonus":');
CREATE TABLE ledger (
  id INTEGER PRIMARY KEY, pid TEXT NOT NULL, reason TEXT NOT NULL, coins INTEGER NOT NULL, cash INTEGER NOT NULL, xp INTEGER NOT NULL, at INTEGER NOT NULL);
INSERT INTO ledger VALUES(1,'2068409057','bet a-0',-100,0,0,1798054130230);
INSERT INTO ledger VALUES(2,'2068409057','game a-0',190,0,35,1798054130231);
INSERT INTO ledger VALUES(7,'2068409057','bet b-0',-500,0,0,1798054130232);
CREATE TABLE openBets (room TEXT NOT NULL, pid TEXT NOT NULL, coins INTEGER NOT NULL, PRIMARY KEY (room, pid));
INSERT INTO openBets VALUES('b-0','2068409057',500);
CREATE TABLE secrets (name TEXT PRIMARY KEY, value BLOB NOT NULL);
INSERT INTO secrets VALUES('receipts',X'13e72c482b1a41281ca1c5e4988911b14c6c84f86fbb9daea5dc2f126cd2522a');
CREATE TABLE statistics (id INTEGER PRIMARY KEY, kind TEXT NOT NULL, sender TEXT NOT NULL, row TEXT NOT NULL);
INSERT INTO statistics VALUES(1,'counter','2068409057,gplay','button,1');
CREATE INDEX ledgerByPlayer ON ledger (pid);
