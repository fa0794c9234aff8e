/*
 * Fills three popups of the puzzle event (its rules, a finished picture, an intro with the great
 * prize) and decides when the lobby shows the intro by itself. Each popup takes its texts and
 * pictures from PuzzleController in OnPopupEnable, so they are read anew whenever it opens. The
 * lobby asks CanShow, gets the popup, then reports back through OnShowComplete; the intro's start
 * button leads on to the event.
 */
namespace Duzu;

/// <summary>How the puzzles go.</summary>
public sealed class PuzzleInfoPopup : PopupBase, IPopupEnable
{
    [Bound] private SceneObject TokenRule = null!;

    /// <summary>What brings tokens may be another thing in each event.</summary>
    public void OnPopupEnable() => TokenRule.GetComponentInChildren<Label>()!.UpdateTokenAndRefresh(PuzzleController.Instance.Config.ClientMeta?.InfoToken ?? "PUZZLE_RULE_TOKENS");

    public static void Show() => ActionShowPopup.Create(POPUPS.PUZZLE_INFO_POPUP).RunAction();
}

/// <summary>A whole picture, to look at.</summary>
public sealed class PuzzleCompletedPopup : PopupBase, IPopupEnable
{
    [Bound] private Label PuzzleName = null!;
    [Bound] private Picture PuzzleImage = null!;
    private PuzzlePage page_ = new();

    public static void Show(PuzzlePage page)
    {
        if (PopupController.Instance.CreateAndGetPopup(POPUPS.PUZZLE_COMPLETED_POPUP) is not { } popup) return;
        // OnPopupEnable reads the page, so it has to be handed over before the popup is shown.
        popup.GetComponent<PuzzleCompletedPopup>()!.Init(page);
        PopupController.Instance.ShowPopup(popup);
    }

    public void Init(PuzzlePage page) => page_ = page;

    public void OnPopupEnable()
    {
        PuzzleController.Count("popup", "show", "puzzle_completed", page_.id);
        PuzzleName.UpdateTokenAndRefresh(PuzzleController.Instance.Assets.NameTokenOf(page_));
        PuzzleImage.Image = PuzzleController.Instance.Assets.GetSprite(page_.assetId);
    }
}

/// <summary>New pictures: what there is for all of them.</summary>
public sealed class PuzzleIntroPopup : PopupBase, IPopupEnable
{
    [Bound] private Label EventName = null!;
    [Bound] private Picture ThemeImage = null!;
    [Bound] private RewardCards FinalReward = null!;

    public void OnPopupEnable()
    {
        PuzzleController.Count("popup", "show", "promo_puzzle_mania");
        EventName.UpdateTokenAndRefresh(PuzzleController.Instance.Assets.EventNameToken);
        // Takes the last picture in playing order; the event must have at least one page, as the
        // index fails on an empty array.
        ThemeImage.Image = PuzzleController.Instance.Assets.GetSprite(PuzzleController.Instance.Event.pages[^1].assetId);
        // The cards are dealt only if Show reports true for these rewards.
        if (FinalReward.Show(TokkaraPassReward.DeserializeBulk(PuzzleController.Instance.Event.reward))) FinalReward.Deal();
    }

    private void OnStartPressed()
    {
        SoundManager.Instance.PlayClickSound();
        Hide();
        PuzzleController.Instance.Open();
    }
}

/// <summary>Once an event.</summary>
public sealed class PuzzleLobbyAutoShow : ILobbyAutoShow
{
    private static PuzzleController Puzzle => PuzzleController.Instance;

    public int GetPopUpId() => POPUPS.PUZZLE_INTRO_POPUP;
    public int GetPriority() => 292;
    /// <summary>
    /// All three must hold; the pattern also fails, without throwing, while Puzzle or its Assets is
    /// null.
    /// </summary>
    public bool CanShow() => Puzzle is { IsFeatureActive: true, HasSeenIntro: false, Assets.AssetBundleLoaded: true };
    public void GetPopUp(Action<SceneObject?> onLoaded) => PopupController.Instance.CreateAndGetPopupAsync(GetPopUpId(), onLoaded);

    public void OnShowComplete(bool shown)
    {
        // An intro that didn't get onto the screen isn't marked as seen, so it stays eligible for
        // another try.
        if (shown) Puzzle.SeeIntro();
    }
}
