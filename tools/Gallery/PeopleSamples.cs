/*
 * Shows the inbox with letters, and voice rooms with one person or eight. The inbox gets its
 * content through the two handlers it reads from, before it is enabled. The rooms go the other
 * way: the popup's component is switched off, and RoomSample sets the parts and the people by
 * hand.
 */
namespace Gallery;

internal sealed class Letters : ISample
{
    public string View => "Popups/Lobby/InboxPopup";

    public void Fill(SceneObject view)
    {
        // The letters cover different cases: gifts of one or two kinds, one text with an argument,
        // one letter that isn't new, and one without a gift.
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
        // An empty mailbox, so that no messages from friends mix with the letters above.
        FriendController.Instance.Take(new Mailbox());
        view.GetComponent<InboxPopup>()!.OnPopupEnable();
    }
}

/// <summary>In a voice room, where the popup would ask who is on the line.</summary>
internal abstract class RoomSample(string view, int people) : ISample
{
    public string View => view;

    public void Fill(SceneObject popup)
    {
        // Has to be off, or the popup's own logic could undo the parts that are set by hand below.
        popup.GetComponent<VoiceRoomPopup>()!.Enabled = false;
        foreach (var part in new[] { "Note", "Outside", "OpenMine" }) popup.FindDeep(part)!.SetActive(false);
        foreach (var part in new[] { "Inside", "Choice" }) popup.FindDeep(part)!.SetActive(true);
        popup.FindDeep("Alone")!.SetActive(people == 1);
        var template = popup.GetComponentInChildren<VoicePerson>(true)!;
        // The first person is the player. The others share one very long name, which shows how a
        // row copes with it; the number picks the face.
        for (var i = 1; i <= people; i++)
        {
            var person = Views.Copy(template, popup.FindDeep("People")!);
            person.Object.FindDeep("Face")!.GetComponent<Portrait>()!.Show($"{i}", i);
            person.Object.FindDeep("Name")!.GetComponent<Label>()!.Text = i == 1 ? "You" : "Marmalade von Apfelstrudel";
        }
    }
}

internal sealed class FullRoom() : RoomSample("Popups/Lobby/VoiceRoomPopup", 8);
internal sealed class OwnRoom() : RoomSample("Gallery/More/OwnRoom", 1);
