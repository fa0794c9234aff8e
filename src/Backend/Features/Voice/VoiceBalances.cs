using System.Text.Json;
using System.Text.Json.Serialization;

namespace Duzu.Backend.Voice;

public sealed class VoiceState : PlayerState
{
    /// <summary>How many tables were opened, of the free ones and of <see cref="games"/>.</summary>
    public int used;
    /// <summary>How many tables were bought or won.</summary>
    public int games;
    /// <summary>How many tables clips have brought, and how many of them were opened.</summary>
    public int clips, clipsUsed;
    /// <summary>When the time that was bought or won ends, in milliseconds since 1970.</summary>
    public long until;
    /// <summary>The last game for which a table was used up, and whether a clip had brought that table.</summary>
    public string game = "";
    public bool isForClip;
}

/// <param name="Free">Tables that everybody can open for nothing.</param>
/// <param name="Cash">The price of one table, in cash.</param>
/// <param name="GuestLevel">The level from which guests may come into voice rooms.</param>
internal sealed record VoiceOffer(int Free, int Cash, VoiceOffer.Pack[] Packs, Recurring? Sale = null, int GuestLevel = 2) : IJsonOnDeserialized
{
    /// <param name="SaleDays">The days that the pack lasts while there is a sale; 0 when it takes no part.</param>
    internal sealed record Pack(string Id, double Price, int Days, int SaleDays = 0)
    {
        /// <summary>The id of a pack while there is a sale. Whoever paid for more days gets them, also when it has ended meanwhile.</summary>
        public string SaleId => $"{Id}+{SaleDays}";
    }

    public void OnDeserialized()
    {
        if (Free < 0 || Cash <= 0 || Packs.Any(pack => pack.Price <= 0 || pack.Days <= 0))
            throw new JsonException("Voice chat has a price, and a pack lasts some days");
        if (Packs.Any(pack => pack.SaleDays != 0 && pack.SaleDays <= pack.Days)) throw new JsonException("On sale a pack lasts longer");
    }
}

/// <summary>How much of voice chat players have left.</summary>
[Service]
public sealed class VoiceBalances(PlayerStates states, Database database, ContentFiles content)
{
    /// <summary>The variant of the experiment in which nobody pays.</summary>
    private const int FreeForAll = 5;
    private const long Minute = 60_000;

    private readonly ToldContent<VoiceOffer> offer_ = new(content, database, "voice");
    private readonly Content<Dictionary<string, int>> experiments_ = content.Open<Dictionary<string, int>>("voice.experiments");

    internal ToldContent<VoiceOffer> Offer => offer_;
    private bool IsFree => experiments_.Always.GetValueOrDefault("duzu_voice_chat") == FreeForAll;
    private static long Now => ServerTime.Now.ToUnixTimeMilliseconds();

    private int GamesLeft(VoiceState state) => Math.Max(0, offer_.For(state.Pid).Free + state.games - state.used);

    public VoiceChatBalanceInfo Of(string pid)
    {
        var state = states.Read<VoiceState>(pid);
        var left = Math.Max(0, state.until - Now);
        return new()
        {
            voice_time = left / Minute, timeRemaining = left, voice_game = GamesLeft(state), bought = state.games, games_creation_allowed_by_ads = state.clips,
            game_created_by_ads = state.clipsUsed,
        };
    }

    public bool CanOpen(string pid) => IsFree || Of(pid) is { timeRemaining: > 0 } or { TablesLeft: > 0 };

    public bool Pay(string pid, string game) => database.Change(() =>
    {
        var state = states.Read<VoiceState>(pid);
        if (IsFree || state.until > Now) return true;
        state.isForClip = state.clipsUsed < state.clips;
        if (state.isForClip) state.clipsUsed++;
        else if (GamesLeft(state) > 0) state.used++;
        else return false;
        state.game = game;
        states.Save(state);
        return true;
    });

    /// <summary>Gives back the voice table that was used for a game which has broken off.</summary>
    public void Return(string pid, string game)
    {
        var state = states.Read<VoiceState>(pid);
        if (state.game != game) return;
        if (state.isForClip) state.clipsUsed--;
        else state.used--;
        state.game = "";
        states.Save(state);
    }

    public void AddGame(string pid)
    {
        var state = states.Read<VoiceState>(pid);
        state.games++;
        states.Save(state);
    }
}
