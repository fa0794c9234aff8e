namespace Duzu;

/// <summary>How the card of a bet looks, and what it is called.</summary>
public sealed class BetSelectionTierCard
{
    public string cardId = "", nameToken = "";
}

/// <summary>The games in which a bet gets a card or a tag, by rule, kind of table and bet. -1 stands for every rule or table.</summary>
public sealed class BetSelectionRuleMatch
{
    private const int Any = -1;

    public List<int> ruleType = [], gameType = [];
    /// <summary>The lowest and the highest bet.</summary>
    public List<long> betAmountRange = [];

    public bool IsMatch(RuleType rule, GameType table, long bet) =>
        (ruleType.Contains(Any) || ruleType.Contains((int)rule)) && (gameType.Contains(Any) || gameType.Contains((int)table))
        && betAmountRange is [var least, var most, ..] && least <= bet && bet <= most;
}

public sealed class BetSelectionCardRule
{
    public BetSelectionRuleMatch? match;
    public BetSelectionTierCard? card;
}

public sealed class BetSelectionTagRule
{
    public BetSelectionRuleMatch? match;
    public string tagToken = "";
}

public sealed class BetSelectionUIConfigData
{
    public List<BetSelectionCardRule> Cards = [];
    public List<BetSelectionTagRule> Tags = [];
    /// <summary>The card for bets that no rule names.</summary>
    public BetSelectionTierCard? fallbackCard;
}

/// <summary>Knows whether the start popup shows bets as cards, and how each card looks. Both are the server's choice.</summary>
public sealed class BetSelectionUIController : AbstractController<BetSelectionUIController>
{
    private const string Name = "betSelectionUI";

    private BetSelectionUIConfigData? _configData;
    private bool _isFeatureActive;
    private int _nudgeCountLimit4p;

    public bool IsNewBetUiEnabled() => _isFeatureActive;

    public void AddExtendedLoginParams(Dictionary<string, string> req) => req[Name] = DuzuCache.BetSelectionUIConfigVersion.Value;

    public void OnExtendedLogin(UserGetExtendedResponse response)
    {
        (_configData, _isFeatureActive, _nudgeCountLimit4p) = (null, false, 0);
        var node = response.dataNode[Name];
        if (!node.Exists) return;
        (_isFeatureActive, _nudgeCountLimit4p) = (node["featureActive"].Bool, node["NudgeCountLimit4p"].Int);
        ConfigurationController.Instance.TakeConfiguration("BetSelectionUIConfiguration", node["data"], node["data"]["version"].Text,
            DuzuCache.BetSelectionUIConfigVersion, Load);
    }

    private void Load(JSONNode data)
    {
        try
        {
            _configData = Records.ReadTyped<BetSelectionUIConfigData>(data);
            LanguageManager.AddToDynamicTable(data["localization"]);
        }
        catch (Exception exception)
        {
            TWLogger.LogException(new InvalidDataException($"BetSelectionUIConfigData Deserialize fail: {exception.Message}", exception));
        }
    }

    /// <summary>The card of a bet; the first rule that fits counts.</summary>
    public BetSelectionTierCard? GetCard(RuleType ruleType, GameType gameType, long betAmount) =>
        _isFeatureActive
            ? _configData?.Cards.Find(rule => rule.match?.IsMatch(ruleType, gameType, betAmount) == true)?.card ?? _configData?.fallbackCard
            : null;

    public string? GetTagToken(RuleType ruleType, GameType gameType, long betAmount) =>
        _isFeatureActive ? _configData?.Tags.Find(rule => rule.match?.IsMatch(ruleType, gameType, betAmount) == true)?.tagToken : null;

    private bool IsOn(string experiment) => _isFeatureActive && ExperimentController.Variant(experiment) > 1;
    public bool CanShowEventPromo() => IsOn(ExperimentNames.DUZU_BET_SCREEN_EVENT_PROMOTION);
    public bool CanShowSalePromo() => IsOn(ExperimentNames.DUZU_BET_SCREEN_SALE_PROMOTION);

    /// <summary>Whether to point the player to tables for four. That ends once they have chosen these a few times.</summary>
    public bool CanShow4pNudge() => _isFeatureActive && DuzuCache.Nudge4pTabSelectedCount < _nudgeCountLimit4p;
    public void IncrementNudge4pTabSelectedCount() => DuzuCache.Nudge4pTabSelectedCount++;
}

public sealed class BetCardsFeature : Feature
{
    public override void AddExtendedParams(Dictionary<string, string> form) => BetSelectionUIController.Instance.AddExtendedLoginParams(form);
    public override void OnExtendedLogin(UserGetExtendedResponse answer) => BetSelectionUIController.Instance.OnExtendedLogin(answer);
}
