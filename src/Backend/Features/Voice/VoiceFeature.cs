/*
 * Sells voice chat and runs it at private tables. Login tells the player the packs and their
 * balance; a cash purchase adds one table to that balance, while an order for money turns into a
 * reward of days. Each private table gets a TableVoice, which opens a channel when the host asks
 * for it and can open one, hands its keys out in the game's packets, and charges the host when the
 * game starts. If that game breaks off, the feature gives the used table back. The keys are
 * redeemed at the socket that Map registers.
 */
using System.Globalization;

namespace Duzu.Backend.Voice;

/// <summary>Voices at private tables: friends can talk there when the host wishes it, who pays for each game.</summary>
public sealed class VoiceFeature(VoiceBalances balances, Purses purses, VoiceChannels channels) : Feature
{
    private const string CashPack = "voice_game_cash", ClipPack = "voice_game_ad";

    public override void Map(Routes routes)
    {
        VoiceSocket.Map(routes.Endpoints);
        routes.Change("/inventory/purchaseWithGameCurrency", call =>
        {
            var asked = call.Read<PurchaseVoiceGame>();
            if (asked is not { purchaseItem: PurchaseVoiceGame.Voice, packId: CashPack })
                throw new ApiException(ReturnCode.BadParams, "There is nothing of that kind for sale");
            var price = balances.Offer.For(call.Pid).Cash;
            call.MustHaveSeen(asked.price, price);
            // Each purchase raises this count, so a request that is sent twice still names the old
            // one: 3, when the balance already says 4.
            call.MustHaveSeen(asked.bought, balances.Of(call.Pid).bought);
            // Spending comes first, so that a purchase which fails here adds no table.
            purses.Spend(call.Pid, "voice chat", cash: price);
            balances.AddGame(call.Pid);
            return new PurchaseWithGameCurrencyResponse { purchaseType = "cash", packId = CashPack, cash = price };
        });
    }

    public override void OnLogin(ApiCall call, JSONNode user)
    {
        var offer = balances.Offer.Tell(call.Pid);
        user["voiceChatInfo"] = Records.ToNode(new VoiceChatInfo { VoicePacks = [.. Packs(offer)], balance = balances.Of(call.Pid) });
        user.AddPart(new VoiceRoomLogin { vcrGuestLevel = offer.GuestLevel });
    }

    public override void OnReceipt(ApiCall call, JSONNode receipt) => receipt.AddPart(new VoiceReceipt { voiceChatBalanceInfo = balances.Of(call.Pid) });

    /// <summary>
    /// Lists the packs as they are sold right now. During a sale, a pack "a" of 7 days with 10 sale
    /// days becomes "a+10", named "10 days" with "7 days" as its usual length; a pack with 0 sale
    /// days stays as it is. The packs for single games come last.
    /// </summary>
    private static IEnumerable<VoicePack> Packs(VoiceOffer offer)
    {
        var isSale = offer.Sale?.At(ServerTime.Now) != null;
        return
        [
            .. offer.Packs.Select(pack => isSale && pack.SaleDays > 0
                ? ForMoney(pack.SaleId, pack.Price, pack.SaleDays, pack.Days)
                : ForMoney(pack.Id, pack.Price, pack.Days)),
            ForGame(CashPack, "cash", offer.Cash), ForGame(ClipPack, "ads", 1),
        ];
    }

    /// <summary>How many rupees are a dollar.</summary>
    private const int Rupees = 80;

    /// <summary>
    /// Voice time is granted in minutes, so 7 days are 10080. The amounts are whole rupees, then
    /// dollars: a price of 1.99 gives 159 and 1.99.
    /// </summary>
    private static VoicePack ForMoney(string id, double price, int days, int usualDays = 0) => new()
    {
        PkgId = id, grantItems = new() { voice_time = days * 24 * 60 }, VoiceTime = NameOf(days), DiscountVoiceTime = usualDays > 0 ? NameOf(usualDays) : null,
        purchaseInfo = new() { purchaseWith = "money", amount = [Math.Round(Rupees * price), price] }, days = usualDays > 0 ? [usualDays, days] : [days],
    };

    private static string NameOf(int days) => string.Create(CultureInfo.InvariantCulture, $"{days} days");

    private static VoicePack ForGame(string id, string currency, int price) =>
        new() { PkgId = id, grantItems = new() { voice_game = 1 }, VoiceTime = "1 game", purchaseInfo = new() { purchaseWith = currency, amount = [price] } };

    /// <summary>
    /// Matches the order against the usual and the sale id of each pack, without asking whether a
    /// sale is on. An order that names neither gives null.
    /// </summary>
    public override IReadOnlyList<Reward>? Sell(Order order) => balances.Offer.Find(order, offer =>
    {
        foreach (var pack in offer.Packs)
        {
            if (pack.Id == order.Pack) return VoiceReward.Of(pack.Days);
            if (pack.SaleDays > 0 && pack.SaleId == order.Pack) return VoiceReward.Of(pack.SaleDays);
        }
        return null;
    }) is { } time ? [time] : null;

    /// <summary>
    /// The room has to be the game that Pay noted last for this player; otherwise Return changes
    /// nothing. The bet plays no part, as tables are counted and not priced here.
    /// </summary>
    public override void OnGameBroken(string pid, string room, long bet) => balances.Return(pid, room);

    public override TableFeature? JoinTable(TableKind kind) => kind.IsPrivate ? new TableVoice(channels, balances) : null;
}

/// <summary>The voices of one table. Computer players have none.</summary>
internal sealed class TableVoice(VoiceChannels channels, VoiceBalances balances) : TableFeature
{
    /// <summary>Whether each player's microphone is closed, and whom they don't want to hear.</summary>
    private readonly Dictionary<string, (bool IsClosed, HashSet<string> Unheard)> people_ = [];
    /// <summary>
    /// Null while the table has no voices; the other methods go by this.
    /// </summary>
    private VoiceChannel? channel_;
    /// <summary>
    /// Who pays. It is empty until the first player joins, and changes when somebody asks for
    /// another game.
    /// </summary>
    private string host_ = "";
    /// <summary>
    /// Whether the current game needs no more payment. PlayAgain resets it.
    /// </summary>
    private bool isPaid_;

    public override bool HasVoices => channel_ != null;

    public override void Start(string pid)
    {
        // Charges the host, whoever the argument names, and no second time once isPaid_ is set.
        // CanOpen only looked at the balance earlier, and the host may have used it up elsewhere
        // since, so a failed payment closes the voices.
        if (channel_ != null && !isPaid_ && !(isPaid_ = balances.Pay(host_, Game))) Close();
    }

    /// <summary>Opens or closes the table's voices for another game. The player who asks for the game decides that, and pays.</summary>
    public override void PlayAgain(string pid, bool wantsVoices)
    {
        (host_, isPaid_) = (pid, false);
        // A channel that is already open stays, and with it everybody's key and line. Nothing is
        // charged before Start.
        if (!wantsVoices || !balances.CanOpen(pid)) Close();
        else channel_ ??= channels.Open();
    }

    /// <summary>
    /// Adds the voice fields to packets on their way to a player. A rematch packet gets only keys
    /// and microphones; a game state also gets the player's own list of unheard people.
    /// </summary>
    public override void Complete(string pid, InGamePacket packet)
    {
        if (packet is RematchAckPacket again && channel_ != null) (again.CurrentPlayerAvlTalkKeys, again.selfMuteState) = (KeysOf(pid), MuteState);
        if (packet is not GameStatePacket state) return;
        // Joining has to be handled before the fields are filled, because it may open the channel
        // and it creates the entry that people_[pid] needs below. The first player becomes host
        // even if no channel opens, so a later one can't open it by joining.
        if (packet is RoomJoinAckPacket)
        {
            // The first to come opens the table.
            if (host_.Length == 0 && JoinOf(host_ = pid).CAO == (int)InGameCommunicationAddOn.AUDIO_CHAT && balances.CanOpen(pid)) channel_ = channels.Open();
            // Microphones begin closed. TryAdd keeps the settings of a player who joins again
            // without having left.
            people_.TryAdd(pid, (true, []));
        }
        // Without voices, and in a reinitialize packet, all three fields are set to null.
        var isTold = channel_ != null && packet is not ReinitializeAckPacket;
        state.CurrentPlayerAvlTalkKeys = isTold ? KeysOf(pid) : null;
        state.selfMuteState = isTold ? MuteState : null;
        state.localMuteState = isTold ? people_[pid].Unheard.ToDictionary(other => other, _ => true) : null;
    }

    /// <summary>
    /// Needs an open channel. Admit returns the same key for the same player, so repeated packets
    /// don't disturb a running line.
    /// </summary>
    private Dictionary<string, string> KeysOf(string pid) => new() { ["channelKey"] = channel_!.Admit(pid) };
    private Dictionary<string, bool> MuteState => people_.ToDictionary(person => person.Key, person => person.Value.IsClosed);

    public override void Hear(string pid, PlayerAction action, JSONNode said)
    {
        // Ignores other actions, and players who aren't at the table.
        if (action != PlayerAction.MuteState || !people_.TryGetValue(pid, out var person)) return;
        var (isMuted, other) = (said["MS"].Bool, said["MU"].Text);
        if (other == pid)
        {
            // The tuple is a copy, so a changed flag must be written back. The set inside it is
            // shared, which is why the branches below can change it directly.
            people_[pid] = (isMuted, person.Unheard);
            foreach (var listener in people_.Keys) Tell(listener, new SelfMuteUpdateAckPacket { muteState = isMuted, pid = pid });
        }
        else if (!isMuted) person.Unheard.Remove(other);
        else if (people_.ContainsKey(other)) person.Unheard.Add(other);
    }

    public override void Leave(string pid)
    {
        // Nobody pays for a game that they don't play.
        isPaid_ |= pid == host_;
        // Whoever comes back after this starts with a closed microphone and an empty list.
        people_.Remove(pid);
        channel_?.Dismiss(pid);
    }

    /// <summary>
    /// Voids the keys and cuts the lines, but keeps people_, so that microphone settings outlast a
    /// game without voices.
    /// </summary>
    public override void Close()
    {
        channel_?.Close();
        channel_ = null;
    }
}
