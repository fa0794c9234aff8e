/*
 * Sells voice chat and runs it at private tables. VoiceFeature serves the price, purchases and
 * packs, and gives each private table a TableVoice together with two callbacks: CanOpen only
 * looks, Pay uses up a game. TableVoice opens a channel when the first player joins, charges the
 * host when a game starts, and adds the channel key and mute states to the state packets. What a
 * player owns is in VoiceState; who is muted lives only as long as the table's object.
 */
using System.Text.Json;
using System.Text.Json.Serialization;
using Duzu.Backend.Api;
using Duzu.Backend.Games;
using Duzu.Backend.Players;
using Duzu.Backend.Rewards;
using Duzu.Backend.Store;
using Engine;

namespace Duzu.Backend.Voice;

public sealed class VoiceState : PlayerState
{
    /// <summary>Tables that were opened with it.</summary>
    public int used;
    /// <summary>Tables that were bought or won.</summary>
    public int games;
    /// <summary>Milliseconds since 1970.</summary>
    public long until;
}

/// <summary>Friends can talk at a private table when its host wishes it, who pays with the first game there.</summary>
public sealed class VoiceFeature(PlayerStates states, Purses purses, VoiceChannels channels, Database database, ContentFiles content) : Feature
{
    /// <param name="SaleDays">What it lasts while there is a sale; 0 when it takes no part.</param>
    private sealed record Pack(string Id, double Price, int Days, int SaleDays = 0)
    {
        /// <summary>Who paid for more days gets them, also when the sale has ended meanwhile.</summary>
        public string SaleId => $"{Id}+{SaleDays}";
    }

    private sealed record Offer(int Free, int Cash, Pack[] Packs, Recurring? Sale = null) : IJsonOnDeserialized
    {
        /// <summary>
        /// Runs once the offer has been read from JSON, so that an offer breaking these rules is
        /// refused as a whole and doesn't reach a purchase.
        /// </summary>
        public void OnDeserialized()
        {
            if (Free < 0 || Cash <= 0 || Packs.Any(pack => pack.Price <= 0 || pack.Days <= 0)) throw new JsonException("Voice chat has a price, and a pack lasts some days");
            // With 7 usual days, 7 sale days are refused and 10 pass; 0 passes too, as it means
            // that the pack takes no part.
            if (Packs.Any(pack => pack.SaleDays != 0 && pack.SaleDays <= pack.Days)) throw new JsonException("On sale a pack lasts longer");
        }
    }

    /// <summary>The variant in which nobody pays.</summary>
    private const int FreeForAll = 5;

    private readonly Content<Offer> offer_ = content.Open<Offer>("voice");
    private readonly Content<Dictionary<string, int>> experiments_ = content.Open<Dictionary<string, int>>("voice.experiments");

    /// <summary>
    /// An experiment that isn't listed counts as 0, so players pay unless the variant is set
    /// explicitly.
    /// </summary>
    private bool IsFree => experiments_.Always.GetValueOrDefault("duzu_voice_chat") == FreeForAll;

    private static long Now => ServerTime.Now.ToUnixTimeMilliseconds();

    public override void Map(Routes routes)
    {
        VoiceSocket.Map(routes.Endpoints);
        routes.Read("/voice/info", call => Describe(call.Pid));
        routes.Change("/voice/buy", call =>
        {
            var price = offer_.Always.Cash;
            // The client sends the price that it showed. If the offer has changed since, the
            // purchase stops before anything is spent.
            if (call.Read<BuyVoiceGame>().cash != price) throw new ApiException(ReturnCode.Error, "VOICE_PRICE_CHANGED");
            purses.Spend(call.Pid, "voice chat", cash: price);
            var state = states.Read<VoiceState>(call.Pid);
            state.games++;
            states.Save(state);
            return Describe(call.Pid);
        });
    }

    public override void OnLogin(ApiCall call, JSONNode user) => user["voiceChatInfo"] = Records.ToNode(Describe(call.Pid));

    /// <summary>
    /// A pack of 7 days with 10 on sale and the id "a" is found as "a" for 7 days and as "a+10" for
    /// 10. No check is made here whether a sale is running.
    /// </summary>
    public override Reward? FindPack(string id)
    {
        foreach (var pack in offer_.Always.Packs)
        {
            if (pack.Id == id) return VoiceReward.Of(pack.Days);
            if (pack.SaleDays > 0 && pack.SaleId == id) return VoiceReward.Of(pack.SaleDays);
        }
        return null;
    }

    public override TableFeature? JoinTable(TableKind kind) => kind.IsPrivate ? new TableVoice(channels, CanOpen, Pay) : null;

    /// <summary>
    /// With 3 free, 2 bought and 4 used, 1 is left. The lower bound matters when the free number is
    /// reduced later: 1 free, none bought and 3 used gives 0, not -2.
    /// </summary>
    private int GamesLeft(VoiceState state) => Math.Max(0, offer_.Always.Free + state.games - state.used);

    /// <summary>
    /// Takes nothing: opening a table only needs the means to pay, and Pay decides again when the
    /// game starts.
    /// </summary>
    private bool CanOpen(string pid) => IsFree || states.Read<VoiceState>(pid) is var state && (state.until > Now || GamesLeft(state) > 0);

    /// <summary>
    /// Reads and saves in one database change. Free use and running time are checked first, so that
    /// no single game is used up while either holds.
    /// </summary>
    private bool Pay(string pid) => database.Change(() =>
    {
        var state = states.Read<VoiceState>(pid);
        if (IsFree || state.until > Now) return true;
        if (GamesLeft(state) == 0) return false;
        state.used++;
        states.Save(state);
        return true;
    });

    private VoiceChatInfo Describe(string pid)
    {
        var (state, offer) = (states.Read<VoiceState>(pid), offer_.Always);
        // A sale changes only the packs that have sale days; the others are listed with their
        // usual id and length.
        var isSale = offer.Sale?.At(ServerTime.Now) != null;
        return new()
        {
            isFree = IsFree, games = GamesLeft(state), timeLeft = Math.Max(0, state.until - Now), cash = offer.Cash,
            packs = [.. offer.Packs.Select(pack => isSale && pack.SaleDays > 0
                ? new VoicePack { pkgId = pack.SaleId, price = pack.Price, days = pack.SaleDays, usualDays = pack.Days }
                : new VoicePack { pkgId = pack.Id, price = pack.Price, days = pack.Days })],
        };
    }
}

/// <summary>The voices of one table. Computer players have none.</summary>
internal sealed class TableVoice(VoiceChannels channels, Func<string, bool> canOpen, Func<string, bool> pay) : TableFeature
{
    private static readonly int MuteAction = new SendMuteStatePacketParam().PT;

    /// <summary>By player, whether their microphone is closed, and whom they don't want to hear.</summary>
    private readonly Dictionary<string, (bool IsClosed, HashSet<string> Unheard)> people_ = [];
    private VoiceChannel? channel_;
    private string host_ = "";
    private bool isPaid_;

    /// <summary>Those who play again at the same table go on talking.</summary>
    public override void Start(string pid)
    {
        // Runs for every player who starts, but after one successful payment isPaid_ stops further
        // charges, for later games at this table as well. If the host can't pay, the channel
        // closes for everybody.
        if (channel_ != null && !isPaid_ && !(isPaid_ = pay(host_))) Close();
    }

    public override void Complete(string pid, InGamePacket packet)
    {
        if (packet is not GameStatePacket state) return;
        // Whoever joins starts with a closed microphone and hears everybody. TryAdd keeps the
        // earlier choices of a player who joins again without having left.
        if (packet is RoomJoinAckPacket)
        {
            // The first to come opens the table.
            if (host_.Length == 0 && JoinOf(host_ = pid).CAO == (int)InGameCommunicationAddOn.AUDIO_CHAT && canOpen(pid)) channel_ = channels.Open();
            people_.TryAdd(pid, (true, []));
        }
        // Without a channel, and in a ReinitializeAckPacket, all three fields are set to null.
        var isTold = channel_ != null && packet is not ReinitializeAckPacket;
        state.CurrentPlayerAvlTalkKeys = isTold ? new() { ["channelKey"] = channel_!.Admit(pid) } : null;
        state.selfMuteState = isTold ? people_.ToDictionary(person => person.Key, person => person.Value.IsClosed) : null;
        state.localMuteState = isTold ? people_[pid].Unheard.ToDictionary(other => other, _ => true) : null;
    }

    public override void Hear(string pid, JSONNode action)
    {
        // Mute requests count only from players who have joined and not left.
        if (action["PT"].Int != MuteAction || !people_.TryGetValue(pid, out var person)) return;
        var (isMuted, other) = (action["MS"].Bool, action["MU"].Text);
        // Naming oneself switches the own microphone, and everybody at the table is told. Naming
        // another only changes whom the sender doesn't hear, and nobody is told.
        if (other == pid)
        {
            // The tuple is a value, so it has to be stored anew to change IsClosed. The set in it
            // is shared by reference, which is why the branches below can change it in place.
            people_[pid] = (isMuted, person.Unheard);
            foreach (var listener in people_.Keys) Tell(listener, new SelfMuteUpdateAckPacket { muteState = isMuted, pid = pid });
        }
        else if (!isMuted) person.Unheard.Remove(other);
        else if (people_.ContainsKey(other)) person.Unheard.Add(other);
    }

    /// <summary>
    /// When the host leaves before the first start, isPaid_ becomes true, so Start skips the
    /// payment and the channel stays open for the others.
    /// </summary>
    public override void Leave(string pid)
    {
        // Nobody pays for a game that they don't play.
        isPaid_ |= pid == host_;
        people_.Remove(pid);
        channel_?.Dismiss(pid);
    }

    /// <summary>
    /// With channel_ null, later state packets carry no key, and closing a second time does
    /// nothing.
    /// </summary>
    public override void Close()
    {
        channel_?.Close();
        channel_ = null;
    }
}
