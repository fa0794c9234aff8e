-- When the provider last told who this account's friends are, in milliseconds, and whether they have brought their reward.
ALTER TABLE identities ADD COLUMN toldFriendsAt INTEGER NOT NULL DEFAULT 0;
ALTER TABLE identities ADD COLUMN hasSynced INTEGER NOT NULL DEFAULT 0;
