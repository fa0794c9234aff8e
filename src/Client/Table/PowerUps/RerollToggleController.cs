namespace Duzu;

/// <summary>How long a player's choice about re-rolls holds.</summary>
public enum PersistenceType { NONE = 0, SESSION = 1, LIFETIME = 2 }

/// <summary>The reason why a choice can't be changed now.</summary>
public enum RerollBlockerReason { NONE = 0, SELF_TURN = 1, MAX_TOGGLE_IN_CURRENT_ROUND = 2 }

/// <summary>
/// Whether the player wants re-rolls. The server lets some players choose; the choice goes with them to every table and is
/// kept for each account.
/// </summary>
public sealed class RerollToggleController : AbstractController<RerollToggleController>
{
    private const int _maxChangeInCurrentRound = 3;

    private readonly List<RerollToggleComponent> _toggles = [];
    /// <summary>The number of changes since the player's last turn.</summary>
    private int _toggleChangeCountInCurrentRound;
    private (string Match, int Round) _changedInRound = ("", -1);
    private bool _storedValue = ConstantsDuzu.DEFAULT_REROLL_ENABLE_PREFERNCE;
    private bool SwitchAvailable, reroll_opt_in;
    private PersistenceType PersistenceType;

    /// <summary>Seconds until the lobby tells of re-rolls once more; 0 for never.</summary>
    public long RerollPopupCooldown { get; set; }

    private static string KeyOf(string key) => $"{key}_{DuzuCache.Pid}";
    private static bool HasLevel => UserController.GetCurrentUser() is { } user && user.Level >= user.ReRollUnlockLevel;

    /// <summary>Whether the player has to ask for re-rolls before there are any.</summary>
    public bool GetReRollOptinVal() => reroll_opt_in && HasLevel;
    /// <summary>Whether re-rolls can be switched off, and on again.</summary>
    public bool HasSwitch => SwitchAvailable && HasLevel;
    public bool GetCurrentGameValue() => _storedValue;

    public void OnUserLogin(JSONNode rerollData)
    {
        SwitchAvailable = rerollData.Has("pt");
        reroll_opt_in = rerollData["reroll_opt_in"].Bool;
        PersistenceType = (PersistenceType)rerollData["pt"].Int;
        if (!rerollData.Exists) return;
        var stored = DuzuCacheReaderWriter.Instance.GetBoolFromCache(KeyOf(CacheKeys.REROLL_ENABLE_PREF), ConstantsDuzu.DEFAULT_REROLL_ENABLE_PREFERNCE);
        if (reroll_opt_in) _storedValue = DuzuCacheReaderWriter.Instance.GetBoolFromCache(KeyOf(CacheKeys.REROLL_OPT_IN_), false);
        else if (PersistenceType == PersistenceType.LIFETIME)
        {
            _storedValue = stored;
            return;
        }
        else _storedValue = true;
        if (_storedValue != stored) TW.StatsController.CountV2("settings", _storedValue ? 0 : 1, "reroll_toggle", "auto", "auto", "", "login");
    }

    /// <summary>The player's choice, as they take it to a table.</summary>
    public PlayerGamePrefServerPacket GetCurrentGamePrefServerPacket() =>
        new() { RRE = GameController.Instance.GetTournamentGameMetaInfo().HasReRolls && (!SwitchAvailable || _storedValue || !HasLevel) };

    /// <summary>What a tip may suggest in the game that begins: true to switch re-rolls on, false to switch them off, null nothing.</summary>
    public bool? OnGameSceneStart()
    {
        if (!SwitchAvailable || !HasLevel || UserController.GetCurrentUser() is not { GamesPLayed: > PowerPlayInGame.GamesBefore }
            || GameController.Instance.Game is not { IsOfflineGame: false, RerollConf.Variant: > 0 })
            return null;
        var suggestsOn = !_storedValue;
        // Who decides anew in each session hears of re-rolls in each game, everybody else once a session; of switching them off, once a week.
        var often = !suggestsOn ? EventCondition.SameWeek : PersistenceType == PersistenceType.SESSION ? EventCondition.SameGame : EventCondition.SameSession;
        if (!EventTracker.Instance.LastEventPasssCondition(TipFor(suggestsOn), new Dictionary<EventCondition, bool> { [often] = false })) return null;
        EventTracker.Instance.TrackEvent(TipFor(suggestsOn), saveAcrossLaunch: true);
        return suggestsOn;
    }

    private static string TipFor(bool enable) => $"{CacheKeys.REROLL_TOOL_TIP}_{enable}";

    public void RegisterViewUI(RerollToggleComponent view)
    {
        if (!_toggles.Contains(view)) _toggles.Add(view);
        view.SetToggle(_storedValue);
    }

    public void UnRegisterViewUI(RerollToggleComponent view) => _toggles.Remove(view);

    /// <summary>Switches re-rolls on or off. At a table the server is asked, and never in the middle of the player's turn.</summary>
    /// <returns>The reason why it can't be changed now; NONE when it has been changed, or the server has been asked to.</returns>
    public RerollBlockerReason OnReRollChangeRequest(bool enable)
    {
        if (GameController.Instance.Game is not { IsOfflineGame: false } game || !game.IsActive() || game.GetMyPlayer() is not { } me)
        {
            UpdateRerollToggle(enable);
            return RerollBlockerReason.NONE;
        }
        if (GameController.Instance.IsMyTurn()) return RerollBlockerReason.SELF_TURN;
        var round = (game.InstanceId, me.RoundCount);
        if (round != _changedInRound) (_toggleChangeCountInCurrentRound, _changedInRound) = (0, round);
        if (_toggleChangeCountInCurrentRound == _maxChangeInCurrentRound)
        {
            Count("debug", "gamePref", "rerollToggle_req", "discard_cnt", $"{_toggleChangeCountInCurrentRound}_{_maxChangeInCurrentRound}");
            return RerollBlockerReason.MAX_TOGGLE_IN_CURRENT_ROUND;
        }
        _toggleChangeCountInCurrentRound++;
        Count("settings", "reroll_toggle", "manual", PopupController.Instance.IsAnyPopupActive() ? "help" : "tooltip");
        GameController.Instance.Handle<PlayerGamePrefUpdateAck>(processPlayerGamePrefAck);
        GameController.Instance.SendPacket(new PlayerGamePrefUpdatePacket(enable), -1);
        foreach (var toggle in _toggles) toggle.ShowSpinnerAndBlockInteraction();
        return RerollBlockerReason.NONE;
    }

    private void processPlayerGamePrefAck(PlayerGamePrefUpdateAck answer)
    {
        var game = GameController.Instance.Game;
        if (game?.RoomId == answer.RoomId)
        {
            game.GetMyPlayer()?.RerollEnabled = answer.RerollEnabled;
            UpdateRerollToggle(answer.RerollEnabled);
        }
        else TW.StatsController.CountV2("debug", 1, "prefUpdate", "notInRoom", $"{answer.RerollEnabled}", game?.RoomId ?? "");
    }

    private void Count(string counter, string kingdom, string phylum, string classs, string family = "") =>
        TW.StatsController.CountV2(counter, _storedValue ? 0 : 1, kingdom, phylum, classs, family, GameController.Instance.Game?.InstanceId ?? "");

    public void UpdateRerollToggle(bool enable)
    {
        Count("debug", "gamePref", "rerollToggle_ack", $"{enable}", $"{_toggleChangeCountInCurrentRound}");
        _storedValue = enable;
        DuzuCacheReaderWriter.Instance.SaveBoolToCache(KeyOf(reroll_opt_in ? CacheKeys.REROLL_OPT_IN_ : CacheKeys.REROLL_ENABLE_PREF), enable);
        // Nobody is asked to think again of what they have just chosen.
        EventTracker.Instance.TrackEvent(TipFor(!enable), saveAcrossLaunch: true);
        foreach (var toggle in _toggles) toggle.UpdateState(enable);
    }
}

/// <summary>A box to tick for re-rolls.</summary>
public sealed class RerollToggleComponent : Component
{
    private const string EnabledToken = "ZD_REROLL_ENABLED", PriceToken = "REROLL_ENABLED_PRICE";
    private const float LongestWait = 5;

    /// <summary>Called, when re-rolls have been switched on, with a text that says so and names the price of the next one.</summary>
    public event Action<string, IReadOnlyDictionary<string, string>?>? feedBackActionOnToggle;
    public event Action? onRerollClicked;

    private Toggle Toggle => GetComponent<Toggle>()!;

    protected override void OnCreated() => Toggle.Changed += isOn =>
    {
        var reason = RerollToggleController.Instance.OnReRollChangeRequest(isOn);
        if (reason == RerollBlockerReason.NONE) return;
        SetToggle(!isOn);
        ShowBlocker(reason);
    };
    protected override void OnEnabled() => RerollToggleController.Instance.RegisterViewUI(this);
    protected override void OnDisabled() => RerollToggleController.NullableInstance?.UnRegisterViewUI(this);

    private static void ShowBlocker(RerollBlockerReason reason) =>
        Toast.Show(reason == RerollBlockerReason.SELF_TURN ? "CANT_SWITCH_IN_TURN" : "TOGGLE_IN_NEXT_TURN");

    public void SetToggle(bool val) => Toggle.SetSilently(val);

    /// <summary>Lets the box wait until the table has answered, or has had its time: then all stays as it was.</summary>
    public void ShowSpinnerAndBlockInteraction()
    {
        Utils.ShowSpinner(Object, LongestWait, 1);
        var before = RerollToggleController.Instance.GetCurrentGameValue();
        Schedule(nameof(SetToggle), () =>
        {
            // The box may have been hidden when the answer came.
            if (RerollToggleController.Instance.GetCurrentGameValue() != before) return;
            SetToggle(before);
            Toast.Show("LIVESERVER_CONNECTION_ISSUE_TEXT");
        }, LongestWait);
    }

    /// <summary>Shows the choice that has been taken over.</summary>
    public void UpdateState(bool val)
    {
        Utils.HideSpinner(Object);
        Cancel(nameof(SetToggle));
        onRerollClicked?.Invoke();
        SetToggle(val);
        if (!val) return;
        var price = GameController.Instance.Game is { IsOfflineGame: false } game && game.IsActive() && game.GetMyPlayer() is { } me
            ? me.PowerupPrice : PowerUpsFeature.Told.powerUpPrice;
        if (price > 0) feedBackActionOnToggle?.Invoke(PriceToken, new Dictionary<string, string> { ["NUM"] = Utils.GetLocaleNumber(price) });
        else feedBackActionOnToggle?.Invoke(EnabledToken, null);
    }
}

public sealed class RerollsFeature : Feature
{
    public override IEnumerable<object> Rows => [rerollSwitch_];

    public override void OnSettled(UserGetResponse answer) => RerollToggleController.Instance.OnUserLogin(answer.user.Node["rrToggle"]);

    /// <summary>The switch in the settings; at a table it's in the help on power-ups, where the server is asked first.</summary>
    private static readonly SettingSwitch rerollSwitch_ = new()
    {
        Name = "reroll", Picture = () => "Art/powerup-reroll", Token = () => "REROLL_SETTINGS",
        IsThere = () => RerollToggleController.Instance.HasSwitch && !SceneController.Instance.IsInGame(),
        IsOn = () => RerollToggleController.Instance.GetCurrentGameValue(),
        Set = on =>
        {
            RerollToggleController.Instance.UpdateRerollToggle(on);
            return Task.CompletedTask;
        },
    };
}
