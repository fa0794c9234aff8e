using System.Globalization;

namespace Duzu;

/// <summary>
/// For developers, started with DUZU_MODE=dev: F12 opens it. It orders the next throw in games on this device, tells what the game
/// costs and how it looks with fewer pixels, leaves throws and moves to the server that are else foreseen, and leads to another server.
/// </summary>
public sealed class DeveloperPanel : Component
{
    private const int Faces = 6, CellsToHome = 4;
    /// <summary>Of the window's pixels along each side, by the place in the list.</summary>
    private static readonly float[] qualities_ = [1, .5f, .25f];

    [Bound] private SceneObject ConfigurationOptions = null!;
    [Bound] private Label statsText = null!, Report = null!;
    [Bound] private Button DiceButton = null!;
    [Bound] private Toggle Foreseen = null!;
    [Bound] private DropDown qualityDropDown = null!;
    [Bound] private TextField urlInputField = null!, friendListFoldCount = null!;
    private readonly PerformanceMonitor monitor_ = new();
    private int frames_;

    internal static void Begin()
    {
        if (ConstantsDuzu.DEVELOPMENT_MODE == "dev") Views.Create("Developer/DeveloperPanel").SurviveSceneChanges();
    }

    protected override void OnCreated()
    {
        Stage.Pointers.KeyPressed += OnKey;
        for (var face = 1; face <= Faces; face++)
        {
            var (value, button) = (face, Views.Copy(DiceButton, DiceButton.Object.Parent!));
            button.Object.GetComponentInChildren<Picture>(true)!.Art = $"Art/die-{face}";
            button.Clicked += () => GameController.Instance.OnDebugDiceSelected(value, false);
        }
        foreach (var kind in Enum.GetValues<SimulationDebugOption>())
        {
            var toggle = Views.Copy(Foreseen, Foreseen.Object.Parent!);
            toggle.Object.GetComponentInChildren<Label>(true)!.Text = $"Foresee {kind}";
            toggle.SetSilently(GameSimulator.SimulationDebugConf.GetValueOrDefault(kind, true));
            toggle.Changed += isOn => GameSimulator.SimulationDebugConf[kind] = isOn;
        }
        qualityDropDown.Options = ["All pixels", "Half of them", "A quarter"];
        qualityDropDown.Changed += OnQualityChange;
        urlInputField.SetSilently(DuzuCache.DevServerAddress);
        friendListFoldCount.SetSilently(DebugOverrides.FriendListFold.ToString(CultureInfo.InvariantCulture));
        friendListFoldCount.Changed += OnFoldChanged;
        Schedule(ShowStats, 1, 1);
        ConfigurationOptions.SetActive(false);
    }

    protected override void OnDestroyed() => Stage.Pointers.KeyPressed -= OnKey;

    protected override void OnFrame() => frames_++;

    private void OnKey(KeyInput key)
    {
        if (key.Key == Key.F12) ConfigurationOptions.SetActive(!ConfigurationOptions.ActiveSelf);
    }

    private static void OnFoldChanged(string text)
    {
        if (!int.TryParse(text, CultureInfo.InvariantCulture, out var fold)) return;
        DebugOverrides.FriendListFold = fold;
        Log.Watch(FriendController.Instance.Refresh());
    }

    /// <summary>A pawn of nobody's goes home in the player's lane.</summary>
    private void OnDebugPawnMovement()
    {
        if (ActionController.Instance.componentHolder_ is not { boardComponent.CurrentBoard: { } board } table || table.PawnManager.GetAllPawns() is not [var own, ..]) return;
        var home = board.GetCell(BoardPosition.Home, Math.Max(0, GameController.Instance.MyIndex), 0);
        DuzuCell[] way = [.. board.GetLastNHomeLaneTiles(CellsToHome, -1), .. home is null ? Array.Empty<DuzuCell>() : [home]];
        if (way.Length == 0) return;
        var pawn = Views.Copy(own, own.Object.Parent!);
        (pawn.Frame.Position, pawn.Frame.Z) = (way[0].Frame.Position, -1);
        for (var i = 1; i < way.Length; i++) DebugActionPawnJump.Create(pawn, way[i], way[i - 1]).RunAction();
        ActionGeneric.Create(() => { if (pawn.Exists()) pawn.Object.Destroy(); }).RunAction();
    }

    private void OnQualityChange(int index)
    {
        Application.Sharpness = qualities_[index];
        Stage.Redraw();
    }

    private void ShowStats()
    {
        statsText.Text = FormattableString.Invariant($"{frames_} frames/s, {GC.GetTotalMemory(false) >> 20} MB of objects, {Environment.WorkingSet >> 20} MB in all");
        monitor_.Add(frames_);
        frames_ = 0;
    }

    private void OnReportClicked()
    {
        Report.Text = $"{PerformanceMonitor.GetDeviceData()}\n{monitor_.SendPerformanceReport()}";
        TWLogger.Log(Report.Text);
    }

    private void OnPicturesClicked() => Report.Text = Texture2DMemoryLogger.Write();

    /// <summary>The table tells all of it once more, as after a lost line.</summary>
    private void OnReinitClick() => GameController.Instance.SendReinitializeRequest();

    private void OnReloadClick()
    {
        PopupController.Instance.HideAllActivePopups();
        LoginController.Instance.ReloadGame();
    }

    /// <summary>From the next start on; without an address as before.</summary>
    private void SaveOverridenDevAddress() => DuzuCache.DevServerAddress = urlInputField.Text.Trim();

    /// <summary>They come to whoever looks at another window.</summary>
    private void OnRemindersClicked() => _TWSDK.TWSDKController.Instance.TriggerAllLocalNotifs();
}
