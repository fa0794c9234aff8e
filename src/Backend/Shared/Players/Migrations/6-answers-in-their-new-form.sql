-- They were kept in another form.
DELETE FROM answers;
