/*
 * Leads newcomers through their first chest, one lit button at a time. Once told that the player
 * is taught, ChestLesson looks at each beat for the button that fits the starter chest's state,
 * keeps it in Lit and shows ChestLessonPopup. The popup reads Lit when it opens, follows the
 * button, and presses the real one when the lit place is tapped. On closing it saves the step in
 * DuzuCache.ChestLesson, and later looks pass over steps up to that one.
 */
using System.Numerics;

namespace Duzu;

/// <summary>What newcomers are shown, in that order.</summary>
public enum ChestFtueState { NONE, LOBBY_UNLOCK_FIRST_CHEST = 2, CHEST_POPUP_LETS_START = 3, CHEST_POPUP_CASH_GRAB = 4, LOBBY_OPEN_FIRST_CHEST = 5 }

/// <summary>Shows newcomers how their first chest is opened: one button after the other is lit, and does what it always does.</summary>
public sealed class ChestLesson : AbstractController<ChestLesson>
{
    private const float Beat = .5f;

    /// <summary>What is to be lit now.</summary>
    internal (ChestFtueState State, Button Button)? Lit { get; private set; }

    /// <summary>
    /// Cancelling first keeps a repeated message from starting a second round of looks, and lets
    /// false stop them. A popup that is already open stays.
    /// </summary>
    internal void Take(bool isTaught)
    {
        Cancel(nameof(LookForNext));
        if (isTaught && DuzuCache.ChestLesson < ChestFtueState.LOBBY_OPEN_FIRST_CHEST) Schedule(LookForNext, Beat, Beat);
    }

    private void LookForNext()
    {
        // While the popup is open, Lit must not change under it. Steps only go forward, but may be
        // skipped: if nothing is saved and the chest is already open, step 5 comes at once, and 2
        // to 4 are never shown.
        if (PopupController.Instance.IsActive(POPUPS.CHEST_LESSON) || Next() is not { } next || next.State <= DuzuCache.ChestLesson) return;
        Lit = next;
        ActionShowPopup.Create(POPUPS.CHEST_LESSON).RunAction();
    }

    private static (ChestFtueState State, Button Button)? Next()
    {
        var chests = ChestController.Instance.getVictoryChestModule();
        if (chests.SlotIds.FirstOrDefault(slot => UserController.GetCurrentUser()!.GetChestSlotAt(slot)?.chestType == "STARTER") is not { } starter || !SceneController.Instance.IsLobbyLoaded()) return null;
        var status = chests.GetStatus(starter);
        // While a chest's popup exists, the lobby's buttons are not considered. The popup must be
        // on top and show the starter's slot; one for a chest on sale has an empty slot, so it
        // doesn't match.
        if (PopupController.Instance.GetPopup(POPUPS.CHEST_POPUP, true) is { } popup)
            return PopupController.Instance.IsOnTop(popup) && popup.GetComponent<ChestPopup>()!.Ways is var ways && ways.Slot == starter
                ? status switch
                {
                    ChestStatus.LOCKED => (ChestFtueState.CHEST_POPUP_LETS_START, ways.Unlock),
                    ChestStatus.UNLOCKING => (ChestFtueState.CHEST_POPUP_CASH_GRAB, ways.OpenNow),
                    ChestStatus.OPEN => (ChestFtueState.LOBBY_OPEN_FIRST_CHEST, ways.OpenNow),
                    _ => null,
                }
                : null;
        // It waits for a lobby in which nothing else is shown.
        if (!PopupController.Instance.NoPopupToBeShown() || ActionController.Instance.GetLobbyComponentHolder() is not { } lobby) return null;
        if (lobby.Object.Descendants(false).FirstOrDefault(item => item.Name == $"Chest{starter}")?.GetComponent<Button>() is not { } place || place.Object.GetComponentInParent<LobbyComponent>() is { IsPointing: true }) return null;
        // A chest that is unlocking has no step in the lobby: the one about cash is shown only
        // inside the chest's popup.
        return status switch { ChestStatus.LOCKED => (ChestFtueState.LOBBY_UNLOCK_FIRST_CHEST, place), ChestStatus.OPEN => (ChestFtueState.LOBBY_OPEN_FIRST_CHEST, place), _ => null };
    }
}

/// <summary>Darkens all but one button, and says what it's for.</summary>
public sealed class ChestLessonPopup : PopupBase, IPopupEnable, IPopupDisable
{
    private const float Gap = 60, Side = 40;

    [Bound] private CutOut Dark = null!;
    [Bound] private Frame Place = null!, Hand = null!, Speech = null!;
    [Bound] private Label Explanation = null!;
    private (ChestFtueState State, Button Button) lit_;

    public void OnPopupEnable()
    {
        if (ChestLesson.Instance.Lit is not { } lit || !lit.Button.Object.Exists())
        {
            Hide();
            return;
        }
        lit_ = lit;
        TW.StatsController.CountV2("popup", 1, "chest_ftue", "show", $"{lit.State}");
        Explanation.UpdateTokenAndRefresh(lit.State switch
        {
            ChestFtueState.LOBBY_UNLOCK_FIRST_CHEST => "CHEST_LESSON_TAP", ChestFtueState.CHEST_POPUP_LETS_START => "CHEST_LESSON_UNLOCK", ChestFtueState.CHEST_POPUP_CASH_GRAB => "CHEST_LESSON_CASH", _ => "CHEST_LESSON_OPEN",
        });
        Dark.Clear();
        Dark.Add(Place, radius: 48);
        // What is lit may still be on its way to its place.
        Schedule(Follow, 0, .1f);
    }

    private void Follow()
    {
        if (!lit_.Button.Object.Exists())
        {
            Hide();
            return;
        }
        var (parent, bounds) = (Place.Parent!, lit_.Button.Frame.WorldBounds);
        // The button's corners are brought into the coordinates of Place's parent, as
        // LocalPosition counts from there. Corners at (100, 200) and (300, 280) give a size of 200
        // × 80 around (200, 240), and the hand goes to (270, 170).
        var (low, high, room) = (parent.ToLocal(new(bounds.X, bounds.Y)), parent.ToLocal(new(bounds.Right, bounds.Top)), parent.Box);
        (Place.Size, Place.LocalPosition) = (high - low, (low + high) / 2);
        // Beside what the button says.
        Hand.LocalPosition = Place.LocalPosition + new Vector2(Math.Max(70, Place.Width / 2 - 50), -70);
        // On the side that has more room.
        var isAbove = room.Top - high.Y > low.Y - room.Y;
        // How far the speech may move from the middle. A room of 1,000 and a speech of 600 give
        // 200 − 40 = 160. A speech of 960 would give −20; it is raised to 0, as Math.Clamp throws
        // when its lower bound is above the upper.
        var most = Math.Max(0, (room.Width - Speech.Width) / 2 - Side);
        Speech.Pivot = new(.5f, isAbove ? 0 : 1);
        Speech.LocalPosition = new(Math.Clamp(Place.LocalPosition.X, room.Center.X - most, room.Center.X + most), isAbove ? high.Y + Gap : low.Y - Gap - 60);
    }

    /// <summary>Whoever has seen it, or doesn't care to, isn't shown it again.</summary>
    public void OnPopupDisable()
    {
        CancelAll();
        // However the popup closes, its step counts as shown, so skipping ends this step but not
        // the later ones. If it hid before anything was lit, the state is NONE and nothing is
        // saved.
        if (lit_.State > DuzuCache.ChestLesson) DuzuCache.ChestLesson = lit_.State;
    }

    /// <summary>
    /// The lesson is hidden before the click, so that it doesn't cover what the button opens. The
    /// button may have vanished since the last look, and then only the step is closed.
    /// </summary>
    private void OnLit()
    {
        var button = lit_.Button;
        Hide();
        if (button.Object.Exists()) button.Click();
    }

    private void OnSkip()
    {
        TW.StatsController.CountV2("button", 1, "chest_ftue_skip", $"{lit_.State}");
        SoundManager.Instance.PlayClickSound();
        Hide();
    }
}

public static partial class DuzuCache
{
    /// <summary>The player has heard that clips shorten the time.</summary>
    public static bool ChestAdsFtueShown { get => chestAdsFtueShown_.Value; set => chestAdsFtueShown_.Value = value; }
    private static readonly CacheValue<bool> chestAdsFtueShown_ = Flag(PerPlayer("chest_ads_ftue_"));

    /// <summary>The last that this player was shown.</summary>
    public static ChestFtueState ChestLesson { get => (ChestFtueState)chestLesson_.Value; set => chestLesson_.Value = (int)value; }
    /// <summary>
    /// The step is saved as its number, so renumbering ChestFtueState would change what players'
    /// saved progress means.
    /// </summary>
    private static readonly CacheValue<int> chestLesson_ = Number(PerPlayer("chest_ftue_"));
}

public sealed class ChestLessonFeature : Feature
{
    public override IEnumerable<object> Rows => [new Told<bool>("chestFTUEEnabled", isTaught => Duzu.ChestLesson.Instance.Take(isTaught))];
}
