/*
 * Samples that fill the lobby and its popups with made-up entries. LobbySample generates as many
 * as its subclass asks for, FreeThings and MiniGames list theirs by hand, and all three replace
 * the shared LobbyEntries.All before enabling a popup, so the last one shown decides what is in
 * it. Tiles stands apart: it gives its entries directly to the cards in its view.
 */
namespace Gallery;

/// <summary>The lobby with as many entries as a season may bring: one, five or forty.</summary>
internal abstract class LobbySample(string view, int count) : ISample
{
    /// <summary>
    /// The order matters: Entry takes the first entries one by one and later repeats only indexes
    /// 0, 2 and 3, which must remain events.
    /// </summary>
    private static readonly (string Name, LobbyPlace Place, string Picture, string Token, string Colour)[] looks_ =
    [
        ("lantern_rush", LobbyPlace.Event, "Art/lantern", "SAMPLE_LANTERN_RUSH", "berry"),
        ("season", LobbyPlace.Season, "Art/season-pass", "SAMPLE_LANTERN_NIGHTS", "plum"),
        ("lucky_six", LobbyPlace.Event, "Art/die-6", "SAMPLE_LUCKY_SIX", "teal"),
        ("piggy_bank", LobbyPlace.Event, "Art/piggy-bank", "SAMPLE_PIGGY_BANK", "plum"),
        ("chests", LobbyPlace.Row, "Art/chest", "SAMPLE_CHESTS", "plum"),
        ("shop", LobbyPlace.Footer, "Art/shop", "FOOTER_SHOP", ""), ("friends", LobbyPlace.Footer, "Art/friend", "FOOTER_FRIENDS", ""),
        ("items", LobbyPlace.Footer, "Art/backpack", "FOOTER_ITEMS", ""), ("games", LobbyPlace.Footer, "Art/joystick", "SAMPLE_GAMES", ""),
        ("inbox", LobbyPlace.Top, "Art/mail", "SAMPLE_INBOX", "plum"),
        ("sunday_cup", LobbyPlace.Event, "Art/medal-1", "SAMPLE_SUNDAY_CUP", "berry"),
    ];

    public string View => view;

    public void Fill(SceneObject scene)
    {
        // Registers English texts for the SAMPLE_ tokens in looks_. The FOOTER_ tokens aren't
        // added here.
        foreach (var (token, text) in new[]
        {
            ("LANTERN_RUSH", "Lantern Rush"), ("LANTERN_NIGHTS", "Lantern nights"), ("LUCKY_SIX", "Lucky Six"),
            ("PIGGY_BANK", "Piggy bank"), ("CHESTS", "Chests"), ("INBOX", "Inbox"), ("SUNDAY_CUP", "Sunday Cup"),
            ("GAMES", "Games"),
        })
            LanguageManager.AddDynamicText(Languages.ENGLISH, "SAMPLE_" + token, text);
        ExperimentController.Instance.AddExperiment(ExperimentNames.DUZU_EVENT_HUB, 2);
        LobbyEntries.All = [.. Enumerable.Range(0, count).Select(Entry)];
        // Only a view that contains the event hub needs this call; for others the lookup gives
        // null and nothing happens.
        scene.GetComponentInChildren<EventHubPopup>()?.OnPopupEnable();
    }

    private static LobbyEntry Entry(int number)
    {
        // Numbers 0 to 10 use each look once. After that the remainder by 5 decides, with 1 and 4
        // turned into 0 to avoid the season and the chests: 11 gives 0, 12 gives 2, 13 gives 3.
        var (name, place, picture, token, colour) = looks_[number < looks_.Length ? number : number % 5 is 1 or 4 ? 0 : number % 5];
        // Spreads the ends over 11 to 107 hours from now: number 1 gets 52, number 3 gets 11 + 123
        // % 97 = 37. It is fixed once per entry, so SecondsLeft counts down.
        var ends = Clock.UtcNow.AddHours(11 + number * 41 % 97);
        return new()
        {
            Name = name, Place = place, FeatureSprite = picture, TitleText = token, Colour = colour,
            View = place == LobbyPlace.Row ? "Gallery/LobbyChests" : "",
            KeptPlace = name == "piggy_bank" && number < looks_.Length ? 3 : 0,
            Badge = () => number % 3 == 0 ? number % 7 + 2 : 0,
            SecondsLeft = name == "piggy_bank" || place > LobbyPlace.Row ? null : () => (long)(ends - Clock.UtcNow).TotalSeconds,
            Amount = name == "piggy_bank" ? () => 4800 : null,
            GetCardProgress = place == LobbyPlace.Season || number % 4 == 2 ? () => new(64, 100) { Next = 8 } : null,
            OnCardClick = () => Toast.Show(token),
        };
    }
}

internal sealed class LobbyWithOne() : LobbySample("Gallery/More/Lobby1", 1);
internal sealed class LobbyWithFive() : LobbySample("Gallery/More/Lobby5", 5);
internal sealed class LobbyWithForty() : LobbySample("Gallery/More/Lobby40", 40);
internal sealed class AllEvents() : LobbySample("Popups/Lobby/EventHubPopup", 40);

/// <summary>All names that a tile may have.</summary>
internal sealed class Tiles : ISample
{
    public string View => "Gallery/More/Tiles";

    public void Fill(SceneObject view) => view.GetComponentInChildren<LobbyCards>()!.Show(
        [.. FeatureList.Rows<LobbyEntry>().Where(entry => entry.Place != LobbyPlace.Top && entry.TitleText.Length > 0).DistinctBy(entry => entry.TitleText)
            .Select(entry => Tile(entry.FeatureSprite, entry.TitleText, entry.Colour)), Tile("Art/events", "ALL_EVENTS_TOKEN", "cream")]);

    private static LobbyEntry Tile(string picture, string title, string colour) => new()
    {
        Name = title, Place = LobbyPlace.Event, FeatureSprite = picture, TitleText = title, Colour = colour, SecondsLeft = static () => 300_000,
        OnCardClick = static () => { },
    };
}

internal sealed class FreeThings : ISample
{
    public string View => "Popups/Lobby/RewardHubPopup";

    public void Fill(SceneObject view)
    {
        LobbyEntries.All =
        [
            Entry("daily_bonus", "Art/bag-coins", "DAILY_BONUS_TITLE", 1),
            Entry("achievements", "Art/achievement-win", "ACHIEVEMENTS_TOKEN", 3), Entry("referral", "Art/invite", "REFERRAL_TITLE", 0),
            Entry("wheel", "Art/spin-wheel", "Wheel of the day", 1), Entry("piggy", "Art/piggy-bank", "Piggy bank", 0),
            Entry("store", "Art/gift", "Free in the shop", 1), Entry("chest", "Art/chest-gold", "Lucky chest", 0),
            Entry("clips", "Art/projector", "Video ladder", 0), Entry("races", "Art/trophy", "Balloon race", 2),
        ];
        view.GetComponent<RewardHubPopup>()!.OnPopupEnable();
    }

    /// <summary>
    /// Shared with MiniGames, so a change to the place or the click shows up in both popups.
    /// </summary>
    internal static LobbyEntry Entry(string name, string picture, string token, int badge) => new()
    {
        Name = name, Place = LobbyPlace.RewardHub, FeatureSprite = picture, TitleText = token, Badge = () => badge, OnCardClick = () => Toast.Show(token),
    };
}

internal sealed class MiniGames : ISample
{
    public string View => "Popups/Lobby/MiniGamesPopup";

    public void Fill(SceneObject view)
    {
        LobbyEntries.All =
        [
            FreeThings.Entry("lucky_spinner", "Art/spin-wheel", "Wheel of the day", 1), FreeThings.Entry("dice_jackpot", "Art/die-6", "Dice jackpot", 0),
        ];
        view.GetComponent<MiniGamePopup>()!.OnPopupEnable();
    }
}
