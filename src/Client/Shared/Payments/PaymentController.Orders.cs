using System.Collections;
using System.Globalization;
using System.Runtime.InteropServices;
using System.Security.Cryptography;
using System.Text;
using TW;

namespace Duzu;

// What is paid waits on this device until the server has given it. The server gives each order once, however often it's asked.
public sealed partial class PaymentController
{
    /// <summary>Seconds until the server is asked for orders again when it hasn't answered, longer each time.</summary>
    private static readonly float[] untilNextTry_ = [2.5f, 5, 10];
    private const float BetweenOrders = 2;
    /// <summary>Seconds until the player is told that a payment takes long. Most have come by then.</summary>
    private const float UntilTold = 4;

    private readonly TWIAPManager manager_;
    /// <summary>Packs whose seller shows by itself what has come, without the usual thanks.</summary>
    private readonly HashSet<string> quiet_ = [];
    /// <summary>
    /// The place where the player last asked for each pack, as <see cref="Match.Here"/> has it. Packs that were paid for in an earlier session are
    /// shown in the lobby.
    /// </summary>
    private readonly Dictionary<string, string?> askedAt_ = [];
    /// <summary>Packs whose checkout has ended before the store has said whether they are paid for.</summary>
    private static readonly PerSession<HashSet<string>> unheard_ = new(() => []);
    /// <summary>The session in which orders are being asked for. Once it has ended, the answers never come.</summary>
    private PlayerSession? validating_;
    /// <summary>
    /// Whether to ask for the orders once more when the present answer has come: somebody wanted them meanwhile, and the answer may still be a refusal.
    /// </summary>
    private bool isAskedAgain_;
    private int retryCount_;
    private double lastPurchaseValidationTimeStamp = double.NegativeInfinity;

    public PaymentController() => manager_ = new(PaymentsCallback);

    protected override void OnStarted()
    {
        Follow(ApplicationController.OnApplicationResumed, ProcessPendingPayments);
        StartRoutine(manager_.HandleAppInitCache());
    }

    /// <summary>Told when a pack has been given (true), or won't be (false).</summary>
    public News<string, bool> OnPackPurchaseComplete { get; } = new();

    /// <summary>
    /// Takes the presents on top of a pack when its buyer opens them one by one, and returns whether it does. It gets the pack's name, the presents
    /// and their money. The rest of the pack is shown at once.
    /// </summary>
    internal Func<string, IReadOnlyList<DuzuRewards>, Purse.Arrival, bool>? Presents { get; set; }

    /// <summary>Told whether a pack has been given, with the server's code by which the player's table learns of it.</summary>
    public News<bool, string> PaymentSucsessfull { get; } = new();

    /// <summary>Buys a bundle of which the player has chosen a part. When it's paid for already, only the choice is sent.</summary>
    public void PurchaseCustomBundle(string pkgId, BundleSelectionContext selection, string source)
    {
        if (DuzuCache.UpdatePendingCustomBundleSelection(DuzuCache.Pid, pkgId, "", selection) is { } paid)
        {
            askedAt_[pkgId] = Match.Here;
            AskAgain(paid);
            return;
        }
        DuzuCache.PendingCustomBundleSelection = new() { PackageId = pkgId, BundleId = BundleController.Instance.GetBundleId(pkgId), Selection = selection };
        Purchase(pkgId, source);
    }

    /// <summary>
    /// Whether a pack is paid for, and on its way. What the server has refused isn't: whoever taps its price again asks for it again, and pays nothing.
    /// </summary>
    public bool IsPaid(string pkgId) => unheard_.Value.Contains(pkgId) || Find(pkgId) is { State: PaymentState.Paid or PaymentState.Late };

    private static PaymentWaitListObj? Find(string pkgId) =>
        DuzuCache.PendingPurchase.Find(paid => paid.Pid == DuzuCache.Pid && paid.purchaseConfig?.pkg_id == pkgId);

    /// <summary>Leads to the store's checkout. What is paid there comes by itself.</summary>
    /// <param name="pkgId">One of the <see cref="Products"/>.</param>
    /// <param name="source">Where the player has seen it, for statistics.</param>
    /// <param name="needGratification">False when the caller shows by itself what has come.</param>
    public void Purchase(string pkgId, string source, bool needGratification = true)
    {
        StatsController.CountV2("purchase", 1, "pack_click", pkgId, source);
        if (needGratification) quiet_.Remove(pkgId);
        else quiet_.Add(pkgId);
        askedAt_[pkgId] = Match.Here;
        Log.Watch(Buy(pkgId, source));
    }

    private async Task Buy(string pack, string source)
    {
        if (!await manager_.BuyProduct(pack, DuzuCache.Pid, source)) OnUnheard(pack);
    }

    /// <summary>Notes that a pack may be paid for. Nobody is to pay again before the store has said whether it is.</summary>
    private void OnUnheard(string pack)
    {
        unheard_.Value.Add(pack);
        ActionShowPaymentValidatePopup.Create(pack, 0, 0, "").RunAction();
        Schedule(ProcessPendingPayments, untilNextTry_[^1]);
    }

    private void Tell(string pack, bool isGiven, string hash)
    {
        PaymentSucsessfull.Tell(isGiven, hash);
        OnPackPurchaseComplete.Tell(pack, isGiven);
    }

    /// <summary>Asks the store for orders that the game hasn't heard of, and the server for all orders that it hasn't given.</summary>
    public void ProcessPendingPayments()
    {
        Cancel(nameof(ProcessPendingPayments));
        manager_.RefreshPendingPurchases();
        if (unheard_.Value.Count > 0) Schedule(ProcessPendingPayments, untilNextTry_[^1]);
        CheckAndRetryValidation();
    }

    /// <summary>Asks the server for an order again because the player wants it now. They are told again what becomes of it.</summary>
    private void AskAgain(PaymentWaitListObj paid)
    {
        DuzuCache.SetPaymentState(paid, PaymentState.Paid);
        TellIfLate(paid);
        CheckAndRetryValidation();
    }

    private string? AskedAt(PaymentWaitListObj paid) => askedAt_.GetValueOrDefault(paid.purchaseConfig?.pkg_id ?? "");

    private void TellIfLate(PaymentWaitListObj paid) => TellSoon(paid, PaymentState.Late);
    private void TellSoon(PaymentWaitListObj paid, PaymentState state) => Schedule(nameof(TellSoon), () => TellBuyer(paid, state), UntilTold);

    private void TellBuyer(PaymentWaitListObj paid, PaymentState state)
    {
        // Each session reads the orders anew, and tells of them itself.
        if (paid.State >= state || paid.Pid != DuzuCache.Pid || !DuzuCache.PendingPurchase.Contains(paid)) return;
        if (!CanShow() || Match.HasBegunSince(AskedAt(paid)))
        {
            TellSoon(paid, state);
            return;
        }
        DuzuCache.SetPaymentState(paid, state);
        ActionShowPaymentValidatePopup.Create(paid.purchaseConfig?.pkg_id ?? "", 0, 0, paid.UniqueKey).RunAction();
    }

    private void PaymentsCallback(string pkg_id, Receipt_Info? receipt, ConfigItem? cfgItem, TWPaymentErrorCode failure)
    {
        StatsController.CountV2("purchase", 1, PurchaseData.StorePrefix + pkg_id, TWIAPayment.Mode, $"{failure}", $"{RuntimeInformation.OSArchitecture}",
            Engine.Clock.UtcNow.ToLocalTime().ToString(CultureInfo.InvariantCulture));
        if (receipt != null) OnPaid(pkg_id, receipt, cfgItem);
        else OnNotPaid(pkg_id, failure);
    }

    private void OnPaid(string product, Receipt_Info receipt, ConfigItem? cfgItem)
    {
        if (receipt.Payload.Length == 0)
        {
            StatsController.CountV2("purchase", 1, "failed", "null_payload");
            return;
        }
        var payload = AndroidPayload.Of(receipt);
        var order = Records.Read<PurchaseData>(payload.json);
        unheard_.Value.Remove(product);
        // Whoever makes the store repeat known orders asks the server for them, too.
        if (DuzuCache.GetCachedPayemntObj(payload.signature, order.orderId) != null) return;
        CountAtOnce("completed", product, receipt.Store, order.orderId, "Origin");
        StatsController.CountV2("purchase", 1, "startPurchaseFlow", "success", "google_success", product, order.orderId);
        var chosen = DuzuCache.PendingCustomBundleSelection is { } choice && choice.PackageId == product ? choice : null;
        var paid = new PaymentWaitListObj
        {
            Pid = order.developerPayload, UniqueKey = payload.signature, purchaseConfig = cfgItem, ReceiptObj = receipt,
            isSubscription = IsSubscriptionPack(product), BundleSelection = chosen?.Selection, CustomBundleId = chosen?.BundleId,
        };
        DuzuCache.CachePaymentResponse(paid);
        if (chosen != null) DuzuCache.PendingCustomBundleSelection = null;
        TellIfLate(paid);
        CheckAndRetryValidation();
    }

    private void OnNotPaid(string product, TWPaymentErrorCode failure)
    {
        StatsController.CountV2("purchase", 1, "failed", TWIAPayment.Mode, product, $"{failure}");
        if (failure == TWPaymentErrorCode.PurchasingUnavailable) StatsController.CountV2("purchase", 1, product, "Gplay", $"{failure}");
        switch (failure)
        {
            case TWPaymentErrorCode.PaymentDeclined: ActionShowPaymentValidatePopup.Create(product, 0, 0).RunAction(); break;
            case TWPaymentErrorCode.ProductUnavailable when Products.ContainsKey(product): Say("PURCHASE_UNAVAILABlE", "PRICE_CHANGED"); break;
            case TWPaymentErrorCode.PurchasingUnavailable or TWPaymentErrorCode.ProductUnavailable:
                Say("PURCHASE_UNAVAILABlE", "PURCHASE_UNAVAILABlE_MSG"); break;
            case TWPaymentErrorCode.ExistingPurchasePending:
                // It may have come meanwhile.
                ProcessPendingPayments();
                var paid = Find(product);
                if (paid is { State: not PaymentState.Given })
                {
                    AskAgain(paid);
                    return;
                }
                if (IsSubscriptionPack(product)) Say("INFO_TEXT_TOKEN", "SUBSCRIPTION_ALREADY_OWNED_TOKENS");
                else if (paid == null) OnUnheard(product);
                break;
        }
        // What was chosen belongs to an order that may still come, or to the next try.
        if (failure is not (TWPaymentErrorCode.ExistingPurchasePending or TWPaymentErrorCode.Unknown or TWPaymentErrorCode.PaymentDeclined))
            DuzuCache.PendingCustomBundleSelection = null;
        Tell(product, false, "");
    }

    /// <summary>Counts a purchase and sends that at once, as the game may be closed before other statistics are sent.</summary>
    private static void CountAtOnce(string kingdom, string phylum, string classs, string family, string genus = "") =>
        StatsController.GetInstance()?.Count("purchase", 1, kingdom, phylum, classs, family, genus, dispatchImmediate: true);

    private static bool IsSubscriptionPack(string pack) => pack.Contains("subscription", StringComparison.OrdinalIgnoreCase);

    private void CheckAndRetryValidation()
    {
        Cancel(nameof(CheckAndRetryValidation));
        if (validating_ == PlayerSession.Current) isAskedAgain_ = true;
        else Log.Watch(ValidatePayments());
    }

    /// <summary>Asks the server for all orders, one after the other. Those of other players wait until they are signed in.</summary>
    private async Task ValidatePayments()
    {
        var session = validating_ = PlayerSession.Current;
        try
        {
            do
            {
                isAskedAgain_ = false;
                var tried = new HashSet<string>();
                while (DuzuCache.PendingPurchase.Find(
                    paid => paid.State != PaymentState.Given && paid.Pid == DuzuCache.Pid && tried.Add(paid.UniqueKey)) is { } paid)
                {
                    if (lastPurchaseValidationTimeStamp + BetweenOrders - Clock.Time is > 0 and var wait) await Tween.Call((float)wait, static () => { });
                    if (session.HasEnded) return;
                    lastPurchaseValidationTimeStamp = Clock.Time;
                    if (!await ValidatePayment(paid)) return;
                }
            } while (isAskedAgain_);
        }
        finally
        {
            if (validating_ == session) validating_ = null;
        }
    }

    private static FinishPurchase RequestFor(PaymentWaitListObj paid)
    {
        var payload = AndroidPayload.Of(paid.ReceiptObj!);
        var order = Records.Read<PurchaseData>(payload.json);
        var signed = $"pid={paid.Pid}&dataString={payload.json}&signature={payload.signature}&sign={ConstantsDuzu.purchaseKey}";
        return new()
        {
            dataString = payload.json, signature = payload.signature, order_id = order.orderId, token = order.purchaseToken,
            isSubscription = paid.isSubscription ? "true" : "false",
            unique_id = DuzuCache.Duid, ga_id = DuzuCache.Duid, h = Convert.ToHexStringLower(SHA1.HashData(Encoding.Unicode.GetBytes(signed))),
            // Stored records have an empty choice where there was none.
            bundle_selection = paid.BundleSelection is { SelectedItems.Count: > 0 } chosen ? chosen : null,
        };
    }

    /// <summary>Asks the server for an order; false when nobody answers.</summary>
    private async Task<bool> ValidatePayment(PaymentWaitListObj paid)
    {
        var arrival = UserController.Instance.Purse.Expect();
        StatsController.CountV2("purchase", 1, "startPurchaseFlow", "success", "sending_request", paid.ReceiptObj!.TransactionID);
        if (paid.Pid.Length == 0) StatsController.CountV2("purchase", 1, "validate_faliure", "payment_lost");
        try
        {
            // Not every server signs what was paid for.
            var answer = await Server.Call<FinishPurchaseResponse>($"/purchase/{paid.Pid}/finish", RequestFor(paid), validateChecksum: false);
            if (answer is not { Success: true, Payload: { package_id.Length: > 0 } finished }) return OnNotValidated(paid, answer);
            Take(finished, paid);
            // At a table nothing stands between the player and their turn when the seat itself shows it.
            if (answer.Granted != null) arrival.Complete();
            if (finished.result?.Node is { } whole && whole["rewards"].Count > 0
                && Presents?.Invoke(finished.package_id, [.. whole["rewards"].Select(DuzuRewards.FromJson)], arrival) == true)
                answer.Granted = WithoutPresents(whole);
            if (answer.Granted is not { } granted || quiet_.Remove(finished.package_id) && !granted.HasThings)
            {
                Finish(paid);
                ShowGratification(finished.result, AskedAt(paid));
                ApplyFeaturePurchaseResponse(finished.result);
                return true;
            }
            granted.OnShow = () => Finish(paid);
            StartRoutine(Show(granted, arrival, paid.purchaseConfig, finished.result, AskedAt(paid)));
            arrival = null;
            return true;
        }
        finally { arrival?.Dispose(); }
    }

    /// <summary>Tells the game what was given, first the features, then who sold it. Nothing is shown yet.</summary>
    private void Take(FinishPurchaseResponse finished, PaymentWaitListObj paid)
    {
        retryCount_ = 0;
        DuzuCache.SetPaymentState(paid, PaymentState.Given);
        CountFirstPayment(finished.package_id);
        CountAtOnce("startPurchaseFlow", "success", "response_success", finished.package_id);
        if (manager_.purchaser.productIdItemSource.TryGetValue(PurchaseData.StorePrefix + finished.package_id, out var source))
            StatsController.CountV2("purchase", 1, "finishPurchaseClient", source, finished.package_id, paid.ReceiptObj!.TransactionID);
        if (finished.result is { } result)
        {
            result.packId ??= finished.package_id;
            UserController.Instance.Take(result);
            LoginSteps.Purchased.Run(result);
            if (result.taskProgress is { } progress) Process(progress, ofOffer: false);
        }
        CustomBundleController.MarkItemsPurchased(finished.package_id, paid.BundleSelection);
        Tell(finished.package_id, true, finished.result?.hashCode ?? "");
    }

    /// <summary>Tells that the server has refused a payment. If it only hasn't answered, it's asked again later.</summary>
    private bool OnNotValidated(PaymentWaitListObj paid, ResponsePayload<FinishPurchaseResponse> answer)
    {
        // A server that fails, and whatever else answers in its place, refuses nothing.
        var isReached = answer.ResponseCode == 200 && answer.ErrorCode is not (NetworkController.RETURN_CODE_BAD_RESPONSE
            or NetworkController.RETURN_CODE_BAD_CHECKSUM or NetworkController.RETURN_CODE_MAINTENANCE);
        var pack = paid.purchaseConfig?.pkg_id ?? "";
        StatsController.CountV2("purchase", 1, "order_processing", paid.UniqueKey, pack, TWIAPayment.Mode, $"{paid.RetryCount}");
        if (answer.Success) StatsController.CountV2("purchase", 1, "illegalResponse", pack, "ios");
        if (answer.ErrorCode == NetworkController.RETURN_CODE_ERROR)
            StatsController.CountV2("purchase", 1, "startPurchaseFlow", "success", "io_exception", answer.ErrorMessage);
        if (!isReached) StatsController.CountV2("purchase", 1, "connectionError", pack, Utils.GetInstallOs());
        if (paid.RetryCount++ == 0 && isReached) StatsController.CountV2("popup", 1, "payment_failure", "failure", "somethingfailed", answer.ErrorMessage);
        TellBuyer(paid, isReached ? PaymentState.Refused : PaymentState.Late);
        // Whoever sells the pack waits for news. An answer that is still to come brings it.
        if (isReached) Tell(pack, false, "");
        else Schedule(CheckAndRetryValidation, untilNextTry_[Math.Min(retryCount_++, untilNextTry_.Length - 1)]);
        return isReached;
    }

    /// <summary>Counts once that somebody pays for the first time.</summary>
    private void CountFirstPayment(string productId)
    {
        if (UserController.GetCurrentUser() is not { IsPayer: false } user || !haveBegunToPay_.Add(user.Pid)) return;
        TWLogger.LogAnalyticsEvent("first_iap_purchase", new TWLogger.Parameter("userid", user.Pid), new TWLogger.Parameter("product_id", productId));
    }

    /// <summary>Players who have paid for the first time; their next login says so.</summary>
    private readonly HashSet<string> haveBegunToPay_ = [];

    private static DuzuRewards WithoutPresents(JSONNode result)
    {
        var rest = result.Copy();
        rest.Remove("rewards");
        return DuzuRewardsMerger.Merge([.. new PurchasedGrant().Read(rest).Where(part => part.Count > 0).Select(DuzuRewards.FromJson)]);
    }

    /// <summary>Ends an order once the player sees what it has brought. After a crash before that, the server is asked again, and says the same.</summary>
    private void Finish(PaymentWaitListObj paid)
    {
        DuzuCache.RemovePaymentCache(paid.UniqueKey, "");
        manager_.purchaser.ConfirmPurchase(paid.ReceiptObj!.TransactionID);
    }

    private static bool CanShow() => SceneController.Instance.IsLobbyLoaded() || SceneController.Instance.IsInGame();

    /// <summary>Shows what was bought, as soon as there is anything to be seen: in the lobby, or at the table where it was bought.</summary>
    private static IEnumerator Show(DuzuRewards bought, Purse.Arrival arrival, ConfigItem? pack, PurchaseResult? result, string? askedAt)
    {
        var session = PlayerSession.Current;
        yield return Wait.Until(() => session.HasEnded || CanShow());
        if (session.HasEnded) yield break;
        (bought.title, bought.Source) = ("CONGRATULATIONS_TOKEN", pack?.pkg_id ?? "");
        bought.ShownBy = pack is { thanks: { Length: > 0 } thanks }
            ? GrantedRewardsPopup.With(POPUPS.DUZU_REWARD_POPUP, () => new(bought.title, thanks))
            : ActionShowStoreRewardPopup.Show;
        DuzuRewardController.Instance.TriggerRewardFlow(bought, arrival, askedAt);
        ShowGratification(result, askedAt);
        yield return Wait.Until(static () => !DuzuRewardController.Instance.IsShowing);
        if (!session.HasEnded) ApplyFeaturePurchaseResponse(result);
    }

    /// <summary>Tells the features what a purchase has brought in events, once the player has seen what was bought.</summary>
    private static void ApplyFeaturePurchaseResponse(PurchaseResult? result)
    {
        if (result?.Node["featurePurchaseResponse"] is not { IsObject: true } told) return;
        if (told["taskProgress"] is { IsObject: true } progress) Process(Records.Read<TaskProgress>(progress), ofOffer: true);
        FeatureList.Tell(feature => feature.OnPurchaseSeen(result));
    }

    private static void Process(TaskProgress progress, bool ofOffer)
    {
        if (progress.miniEvents is { } keys) (keys.animateLobby, keys.animateMetaOfferCompletion) = (false, ofOffer);
        TaskProgressionController.ProcessTaskProgress(progress);
    }

    private static void ShowGratification(PurchaseResult? result, string? askedAt)
    {
        if (result != null) ActionShowPayerGratificationReward.Run(result, askedAt);
    }

    private static void Say(string title, string token) => ActionShowGenericPopup.Create(title, token, primaryButtonText: "PRIVACY_OKAY").RunAction();
}

public sealed class PaymentsFeature : Feature
{
    /// <summary>Asks for paid orders, also when the player is signed in without the server, which may answer later.</summary>
    public override void OnLogin(UserGetResponse answer) => PaymentController.Instance.ProcessPendingPayments();
    /// <summary>Asks for paid orders whenever the player comes into the lobby.</summary>
    public override void OnLobbyLoaded() => PaymentController.Instance.ProcessPendingPayments();

    public override IEnumerable<object> Rows =>
    [
        new OnProducts(() => ConfigurationController.Instance.FetchProducts()),
        // At a table nothing stands between the player and their turn.
        new Hears<StatusUpdatePacket>(packet =>
        {
            foreach (var given in packet.GrantUpdate)
            {
                if (given is CoinsUpdateInfo) TW.StatsController.CountV2("debug", 1, "router_notif", given.TransactionId, $"{Utils.MillisecondsNow()}");
                ActionController.Instance.RunActionOnCondition(ActionShowCoinsCashUpdate.Create(given), SceneController.Instance.IsLobbyLoaded);
            }
        }),
    ];
}
