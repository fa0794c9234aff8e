namespace Gallery;

internal sealed class Letters : ISample
{
    public string View => "Popups/Lobby/InboxPopup";

    public void Fill(SceneObject view)
    {
        LettersInboxHandler.Instance.Take(new()
        {
            letters =
            [
                new()
                {
                    id = 1, picture = "mascot-wave", title = "LETTER_WELCOME_TITLE", text = "LETTER_WELCOME_TEXT",
                    gift = JSONNode.Parse("""{"coins": 250}"""), isNew = true,
                },
                new()
                {
                    id = 2, picture = "mascot-cheer", title = "LETTER_DAY7_TITLE", text = "LETTER_DAY7_TEXT",
                    gift = JSONNode.Parse("""{"cash": 5, "chests": {"reward": {"SILVER": {"count": 1}}}}"""), isNew = true,
                },
                new()
                {
                    id = 3, picture = "mascot-sorry", title = "LETTER_SORRY_TITLE", text = "LETTER_SORRY_TEXT", args = { ["NUM"] = "500" },
                    gift = JSONNode.Parse("""{"coins": 100}"""),
                },
                new() { id = 4, picture = "lantern", title = "LETTER_NEWS_2026_12_TITLE", text = "LETTER_NEWS_2026_12_TEXT", isNew = true },
            ],
        });
        FriendController.Instance.Take(new Mailbox());
        view.GetComponent<InboxPopup>()!.OnPopupEnable();
    }
}
