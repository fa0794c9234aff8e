/*
 * Shows and hides the cover over a seat, and turns a tap on it into a request to end automatic
 * play. The tap doesn't lift the cover: it sends the request and shows a spinner, and the cover
 * stays until AutoBotOff is called. SetUserIndex has to name the seat first, because ClickButton
 * compares it with the player whose turn it is.
 */
namespace Duzu;

/// <summary>Lies over a seat that the server plays for. A tap takes the game back.</summary>
public sealed class AutoBot : Component
{
    [Bound] private Button ClickArea = null!;
    private const float DieRoom = 194, LongestWait = 5;

    private int userIndex_ = -1;
    public bool isAutoBot { get; private set; }
    internal Frame Sign => ClickArea.Icon!.Frame;

    protected override void OnCreated() => ClickArea.Clicked += ClickButton;

    public void SetUserIndex(int userIndex) => userIndex_ = userIndex;

    /// <summary>Covers the whole seat, but for the die while it's there.</summary>
    public void LeaveRoomForDie(bool hasDie) => Frame.Width = Frame.Parent!.Width - (hasDie ? DieRoom : 0);

    public void AutoBotOnn() => Show(true);

    public void AutoBotOff() => Show(false);

    private void Show(bool isOn)
    {
        Object.SetActive(isOn);
        isAutoBot = isOn;
        // Runs for on and off alike, so a spinner left from a tap ends with either.
        Utils.HideSpinner(ClickArea.Object);
        // What stands on the picture's edge would look out behind it.
        Object.GetComponentInParent<PlayerComponent>()!.ProfilePicComponent.GetComponent<CanvasGroup>()!.Opacity = isOn ? 0 : 1;
    }

    private void ClickButton()
    {
        TW.StatsController.CountV2("button", 1, "autoplay");
        if (GameController.Instance.Game is not { } game)
        {
            TW.StatsController.CountV2("debug", 1, "bot_remove", "game_null");
            return;
        }
        var variant = ExperimentController.Variant(ExperimentNames.DUZU_SELF_AUTOBOT);
        var isOwnTurn = game.CurrentIndex == userIndex_;
        // Variant 2 lets the tap through at any time, lower ones only outside this seat's turn,
        // higher ones not at all.
        if (variant > 2 || variant < 2 && isOwnTurn)
        {
            TW.StatsController.CountV2("debug", 1, "bot_remove", "index_match", $"{game.CurrentIndex}", "", game.InstanceId);
            return;
        }
        TW.StatsController.CountV2("debug", 1, "bot_remove", "init", isOwnTurn ? "false" : "true", "", game.InstanceId);
        GameController.Instance.SendAutoPlayOffRequest();
        Utils.ShowSpinner(ClickArea.Object, LongestWait, 1);
    }
}
