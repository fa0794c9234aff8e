/*
 * Keeps the wheels' configuration and the player's state, and works out from them whether a wheel
 * can be turned. Login hands over the state first, then saves a configuration if the answer has
 * one and has the controller load it again. Receipts bring later state by the same TakeSpinner.
 * Loading ends in LoadConfigAction, so LuckySpinnerConfig stays null until that has been given an
 * object.
 */
using System.Globalization;

namespace Duzu;

/// <summary>The prize wheels of the lobby. As yet it knows what is on them and when they can be turned; the wheels themselves are still to come.</summary>
public sealed class LuckySpinnerController : AbstractController<LuckySpinnerController>
{
    private const string ConfigName = "LuckySpinnerConfigVersion", NoConfig = "0";

    public LuckySpinnerConfig? LuckySpinnerConfig { get; private set; }
    public LuckySpinnerUserData? LuckySpinnerUserData { get; private set; }
    public bool isLuckySpinnerEnabled { get; set; }

    protected override void Initialize() => InitConfig();

    public void InitConfig()
    {
        var version = DuzuCache.LuckySpinnerConfigVersion;
        ConfigurationController.Instance.LoadConfigurationAsJson(ConfigName, version == NoConfig ? "" : version, LoadConfigAction);
    }

    internal void LoadConfigAction(JSONNode config)
    {
        // Anything but an object is counted, and the configuration already held stays in place.
        if (!config.IsObject)
        {
            TW.StatsController.CountV2("debug", 1, "lucky_spinner", "free_spinner", "no_config", "LoadConfigAction");
            return;
        }
        LuckySpinnerConfig = new(config);
        // Asks for the packs of all level brackets that have an id, not just the player's own.
        foreach (var wheel in LuckySpinnerConfig.LuckySpinners.Values) wheel.FetchProduct();
    }

    /// <summary>
    /// Null keeps the state already held.
    /// </summary>
    public void SetLuckySpinnerUserData(LuckySpinnerUserData? data) => LuckySpinnerUserData = data ?? LuckySpinnerUserData;

    /// <summary>Milliseconds; less than 1 when the wheel can be turned.</summary>
    public long GetSpinnerRemaingTime => (LuckySpinnerUserData?.spinnerTimer ?? 0) - Utils.MillisecondsNow();
    /// <summary>
    /// With no player state the end is taken as 0, which gives a large negative number: ready.
    /// </summary>
    public long GetSpinnerRemaingTimeGoldSpinner => (LuckySpinnerUserData?.spinnerTimerGold ?? 0) - Utils.MillisecondsNow();
    public bool LuckyNormalSpinnerRewardAvl => LuckySpinnerUserData?.spinnerRewardNormal is { IsWon: true, spinnerType: nameof(SpinnerType.normalSpinner) };
    public bool CanEnableNormalSpinner => LuckyNormalSpinnerRewardAvl || GetSpinnerRemaingTime < 1;

    /// <summary>
    /// Variant 2 is enough by itself. Otherwise a gold prize must be waiting, or the normal wheel
    /// must have no won prize and still have time to run, say 5,000 ms.
    /// </summary>
    public bool GoldSpinnerEnabled => ExperimentController.Instance.GetVariantForExperiment(ExperimentNames.LUCKY_SPINNER_ENHANCEMENT) == 2
        || LuckySpinnerUserData is { } player && (player.spinnerRewardGold?.spinnerType == nameof(SpinnerType.goldSpinner) || player.spinnerRewardNormal is not { IsWon: true } && GetSpinnerRemaingTime > 0);

    /// <summary>Prizes that have changed since: by wheel, bracket and piece.</summary>
}

public static partial class LoginSteps
{
    public static readonly bool LuckySpinner = Login.Add(answer =>
    {
        // Comes before the return below, so that the state is taken even when no configuration is
        // sent.
        TakeSpinner(answer.user.Node);
        var configuration = answer.user.Node["luckySpinner"];
        if (!configuration["config"].Exists) return;
        ConfigurationController.Instance.SaveConfigurationFile(DuzuCache.LuckySpinnerConfigVersion, configuration["version"].Text, configuration["config"], "LuckySpinnerConfigVersion",
            version => DuzuCache.LuckySpinnerConfigVersion = version);
        LuckySpinnerController.Instance.InitConfig();
    });
    public static readonly bool AskForSpinner = Params.Add(form => form["luckySpinConfigVersion"] = DuzuCache.LuckySpinnerConfigVersion);
    public static readonly bool LuckySpinnerState = Receipt.Add(receipt => TakeSpinner(receipt.Node));

    private static void TakeSpinner(JSONNode node)
    {
        LuckySpinnerController.Instance.SetLuckySpinnerUserData(node["luckySpinnerUserData"].As(data => new LuckySpinnerUserData(data)));
        // A missing flag leaves the earlier setting alone; only a flag that is there can turn the
        // feature on or off.
        if (node["isLuckySpinnerAvailable"] is { Exists: true } available) LuckySpinnerController.Instance.isLuckySpinnerEnabled = available.Bool;
    }
}
