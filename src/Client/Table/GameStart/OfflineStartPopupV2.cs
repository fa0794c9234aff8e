namespace Duzu;

/// <summary>Two to four people play on this device, passing it round. Their number and names are there again the next time.</summary>
public sealed class OfflineStartPopupV2 : PopupBase, IPopupEnable, IPopupDisable
{
    private const string PlayersKey = "tw:t:offline_playerType";
    private const int FewestPlayers = 2;
    private const float EmptySeat = .4f;

    /// <summary>Two sit opposite each other; the others come between them.</summary>
    private static readonly string[][] Colors = [["red", "yellow"], ["red", "yellow", "blue"], ["red", "green", "yellow", "blue"]];

    [Bound] private Toggle[] PlayerButtons = null!;
    [Bound] private TextField[] nameFields = null!;
    [Bound] private Picture[] Icons = null!;
    [Bound] private SceneObject[] EditMarks = null!;
    [Bound] private CanvasGroup[] Seats = null!;
    [Bound] private Button StrtButton = null!;
    private int noOfPlayers_ = FewestPlayers;

    protected override void OnCreated()
    {
        for (var i = 0; i < PlayerButtons.Length; i++)
        {
            var players = FewestPlayers + i;
            PlayerButtons[i].Label!.UpdateTokenAndRefresh("PLAYER_TOKEN_NEW", Number(players));
            PlayerButtons[i].Changed += isOn => { if (isOn) OnPlayersPressed(players); };
        }
        for (var i = 0; i < nameFields.Length; i++)
        {
            var field = nameFields[i];
            field.Placeholder!.UpdateTokenAndRefresh("PLAYER_NUMBER_TOKEN", Number(i + 1));
            // Nobody has to delete "Player 1" to write their own name.
            field.Focused += isFocused => { if (isFocused && field.Text == field.Placeholder!.Text) field.SetSilently(""); };
        }
        var names = DuzuCache.GetOfflineClassicNamesList() ?? [];
        foreach (var (field, name) in nameFields.Zip(names)) field.SetSilently(name);
    }

    protected override void OnStarted() =>
        PopupComponent.AddBackDelegate(() => TW.StatsController.CountV2("button", 0, "lobby_play_settings", "local", "back"));

    private static Dictionary<string, string> Number(int number) => new() { ["NUM"] = $"{number}" };

    public void OnPopupEnable()
    {
        OnPlayersPressed(DuzuCacheReaderWriter.Instance.GetStringFromCache(PlayersKey) switch { "3p" => 3, "4p" => 4, _ => FewestPlayers });
        TW.StatsController.CountV2("popup", 0, "lobby_play_settings", "show", "local");
    }

    public void OnPopupDisable()
    {
        Utils.HideSpinner(StrtButton.Object);
        TW.StatsController.CountV2("popup", 0, "lobby_play_settings", "hide", "local");
    }

    private void OnPlayersPressed(int players)
    {
        SoundManager.Instance.PlaySound(SOUNDS.CLICK_1, SOUNDPOOL.COMMON);
        TW.StatsController.CountV2("button", 2, "lobby_play_settings", "local", "player_selection", $"{players}p");
        DuzuCacheReaderWriter.Instance.SaveStringToCache(PlayersKey, $"{players}p");
        ShowPlayers(players);
    }

    private void ShowPlayers(int players)
    {
        noOfPlayers_ = players;
        for (var i = 0; i < PlayerButtons.Length; i++) PlayerButtons[i].SetSilently(FewestPlayers + i == players);
        for (var i = 0; i < nameFields.Length; i++)
        {
            var plays = i < players;
            nameFields[i].Interactable = plays;
            EditMarks[i].SetActive(plays);
            Icons[i].Art = plays ? $"Art/pawn-{Colors[players - FewestPlayers][i]}" : "Art/pawn-home";
            Seats[i].Opacity = plays ? 1 : EmptySeat;
        }
    }

    private void StartButton()
    {
        SoundManager.Instance.PlaySound(SOUNDS.CLICK_2, SOUNDPOOL.COMMON);
        TW.StatsController.CountV2("button", 1, "play_start", "local", $"{noOfPlayers_}");
        Utils.ShowSpinner(StrtButton.Object);
        var names = nameFields.Select(field => field.Text.Trim() is { Length: > 0 } name ? name : field.Placeholder!.Text).ToList();
        var rule = GameTypeController.Instance.GameTypeIsDuzu() ? RuleType.CLASSIC : RuleType.PARCHEESI;
        GameController.Instance.TryLocalRoomJoin(rule, GameType.TYPE_1v1, noOfPlayers_, 0, PawnSelectionController.ToColor(PawnSelectionController.RED), names);
        DuzuCache.SaveOfflineClassicNamesList(names);
    }
}
