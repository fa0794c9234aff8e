/*
 * Keeps the client's side of the piggy bank. PiggyController tells from the player's record
 * whether there is a pig and whether it's full, and the setting switch, lobby entry, result step
 * and automatic popup ask it. Login steps bring in the on/off setting and the shares. One cached
 * flag, EnableLobbyPiggyRedDot, makes a full pig news: PiggyBankPopup clears it on showing a full
 * pig, and OnBroken sets it again.
 */
using System.Collections;

namespace Duzu;

/// <summary>The pig that eats a share of every prize. The server feeds it and breaks it; what is in it comes with the player's record.</summary>
public sealed class PiggyController : AbstractController<PiggyController>
{
    /// <summary>
    /// Variants 0 and 1 mean no pig, and so does a level that no pack covers.
    /// </summary>
    public bool IsPiggyFeaturePresent() => ExperimentController.Instance.GetVariantForExperiment(ExperimentNames.DUZU_PIGGY_BANK) > 1 && getCurrentPiggyCurrentPack() != null;

    /// <summary>The pig of the player's level.</summary>
    public PiggyWalletConfig? getCurrentPiggyCurrentPack() =>
        UserController.GetCurrentUser() is { } user ? user.userData_.piggyWalletConfig_.Find(pig => pig.minLevel <= user.Level && user.Level <= pig.maxLevel) : null;

    /// <summary>
    /// A pack is found only for a signed-in user, which is why the user can be taken as present
    /// after it.
    /// </summary>
    public bool IsPiggyFull() => getCurrentPiggyCurrentPack() is { } pig && UserController.GetCurrentUser()!.PiggyWallet >= pig.maxVal;

    /// <summary>And the player hasn't seen it so.</summary>
    public bool IsNewlyFull => DuzuCache.EnableLobbyPiggyRedDot && IsPiggyFull();

    /// <summary>Without an answer it stays as it was.</summary>
    public async Task SetPiggyEnabled(bool enabled, string source)
    {
        var answer = await Server.Call<PiggySettingChangeResponse>("/user/onPiggySettingsChanged", new PiggySetting { piggyEnabled = enabled, piggySwitchSource = source });
        // Keeps the state that the server reports, not the one asked for.
        if (answer.Success) DuzuCache.PiggyEnabled = answer.Payload!.piggy_turned_on;
        else Claim.Explain(answer.ErrorCode, answer.ErrorMessage);
    }

    public void OnBroken(BrokenPiggy broken)
    {
        UserController.GetCurrentUser()!.SetPiggyWallet(broken.wallet);
        // Makes the next full pig news again; until it's full, IsNewlyFull stays false regardless.
        DuzuCache.EnableLobbyPiggyRedDot = true;
    }
}

public sealed class PiggyLogin
{
    /// <summary>
    /// Stays true unless the login data sets it otherwise.
    /// </summary>
    public bool piggy_turned_on = true;
}

public static partial class LoginSteps
{
    /// <summary>
    /// An offline login has no word from the server, so the cached setting stays.
    /// </summary>
    public static readonly bool PiggySetting = Login.Add(answer => { if (!answer.OfflineUser) DuzuCache.PiggyEnabled = answer.user.Part<PiggyLogin>().piggy_turned_on; });

    public static readonly bool PiggyShares = Extended.Add(answer =>
    {
        // Without shares in the answer, or without a player, the earlier multipliers stay.
        if (Maps.Typed<TkPiggyContriMulResponse>(answer.dataNode["tkContriPiggyMul"]) is { } shares && UserController.GetCurrentUser() is { } player) player.TkPiggyContriMultipliers = shares;
    });
}

public static partial class SettingSwitches
{
    public static readonly SettingSwitch Piggy = new()
    {
        Name = "piggy", Picture = "Art/piggy-bank", Token = "PIGGY_BANK_SETTINGS", IsThere = () => PiggyController.Instance.IsPiggyFeaturePresent() && !SceneController.Instance.IsInGame(),
        IsOn = () => DuzuCache.PiggyEnabled, Set = on => PiggyController.Instance.SetPiggyEnabled(on, "settings"),
    };
}

public static partial class LobbyEntries
{
    /// <summary>
    /// Amount relies on IsThere: that is false without a current user, so the amount may only be
    /// asked for when the entry is there.
    /// </summary>
    public static readonly LobbyEntry PiggyBank = new()
    {
        Name = "piggy_bank", Place = LobbyPlace.Event, KeptPlace = 3, Picture = "Art/piggy-bank", Token = "PIGGY_BANK_SETTINGS",
        IsThere = () => PiggyController.Instance.IsPiggyFeaturePresent(),
        Amount = () => UserController.GetCurrentUser()!.PiggyWallet,
        Badge = () => PiggyController.Instance.IsNewlyFull ? 1 : 0,
        Open = () => ActionShowPopup.Create(POPUPS.PIGGY_BANK_POPUP).RunAction(),
    };
}

public static partial class ResultSteps
{
    private const float PiggyTime = 4;

    /// <summary>
    /// Only the winner gets this step. The wallet is read here and passed on because an iterator's
    /// body doesn't run until its first step, when the prize may already be in.
    /// </summary>
    public static readonly bool PiggyBank = Add(game => game.MyRank == 1 && PiggyController.Instance.IsPiggyFeaturePresent() ? TellOfPiggy(game, UserController.GetCurrentUser()!.PiggyWallet) : null, order: 5);

    private static IEnumerator TellOfPiggy(FinishedGame game, long before)
    {
        var until = Clock.Time + PiggyTime;
        // The server feeds the pig in its own time, so this waits for the wallet to grow, four
        // seconds at most.
        yield return Wait.Until(() => UserController.GetCurrentUser()?.PiggyWallet > before || Clock.Time > until);
        // From 1200 to 1260 brings "+60". After a timeout, or if the user is gone, the comparison
        // fails and nothing is shown.
        if (UserController.GetCurrentUser()?.PiggyWallet - before is > 0 and var eaten) yield return game.Bring("Art/piggy-bank", "+" + Utils.GetLocaleNumber(eaten));
    }
}

/// <summary>A full pig shows itself once.</summary>
public sealed class PiggyBreakLobbyAutoShow : ILobbyAutoShow
{
    public int GetPopUpId() => POPUPS.PIGGY_BANK_POPUP;
    public int GetPriority() => 292;
    public bool CanShow() => PiggyController.Instance.IsNewlyFull;
    public void GetPopUp(Action<SceneObject?> onLoaded) => PopupController.Instance.CreateAndGetPopupAsync(GetPopUpId(), onLoaded);
    /// <summary>
    /// Nothing to record here: the popup clears the flag itself when it's enabled with a full pig.
    /// </summary>
    public void OnShowComplete(bool shown) { }
}
