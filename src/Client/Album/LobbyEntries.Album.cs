/*
 * Puts the album into the lobby and names it as a source of rewards. While the season runs, the
 * player's level decides between the two entries: the event entry from the unlocking level on, the
 * locked one below it, and neither outside the season. The reward source answers only for an
 * unlocked album, and only while the album or a page with that reward is uncollected.
 */
using static Duzu.TokkaraPassReward;

namespace Duzu;

public static partial class LobbyEntries
{
    private static AlbumController Stickers => AlbumController.Instance;

    /// <summary>
    /// The news key holds the number of owned stickers, so going from 12 to 13 makes a new key.
    /// Once all owned stickers are seen there is no news.
    /// </summary>
    public static readonly LobbyEntry Album = new()
    {
        Name = "album", Place = LobbyPlace.Event, Priority = 8, Colour = "berry", Picture = "Art/album-book", Token = "ALBUM_TITLE", Feature = DuzuFeature.ALBUM_EVENT,
        IsThere = () => Stickers.IsFeatureActiveAndEligible, Badge = () => Stickers.ReadyCount, SecondsLeft = () => Stickers.SecondsLeft,
        News = () => Stickers.NewCardCount > 0 ? new($"album_{Stickers.Album.id}_{Stickers.Album.OwnedCards}", "ALBUM_NEWS") : null,
        Open = () => Stickers.ShowAlbumPopup(),
    };

    /// <summary>Newcomers find it among all events, with the level that opens it.</summary>
    public static readonly LobbyEntry LockedAlbum = new()
    {
        Name = "album_locked", Place = LobbyPlace.Hub, Picture = "Art/album-book", Token = "ALBUM_TITLE", IsThere = () => Stickers is { State: EventScheduleState.STARTED, IsUnlocked: false },
        Note = () => LanguageManager.Instance.GetText("UNLOCK_TEXT_TOKEN", new Dictionary<string, string> { ["NUM"] = $"{Stickers.Album.levelToUnlock}" }), Open = () => Stickers.ShowAlbumPopup(),
    };
}

public static partial class RewardSources
{
    /// <summary>A page that isn't complete yet brings it, or the whole album.</summary>
    public static readonly bool Album = Add(DuzuFeature.ALBUM_EVENT, (type, id) =>
        AlbumController.Instance is { IsFeatureActiveAndEligible: true } controller
        && (!controller.Album.hasCollected && Holds(controller.Album.reward, type, id) || Array.Exists(controller.Album.pages, page => !page.hasCollected && Holds(page.reward, type, id)))
            ? new("Art/album-book", "ALBUM_TITLE", controller.ShowAlbumPopup) : null);
}
