-- What the tasks of brought friends have earned has the name of the place where it counts.
UPDATE unseenGrants SET told = json_set(told, '$.title', 'REFERRAL_TITLE') WHERE json_extract(told, '$.title') = 'REFERRAL_TASK_DONE';
