using System.Collections.Concurrent;
using System.Reflection;

namespace Duzu;

public enum Balance { Coins, Cash, Xp }

/// <summary>A field of an answer that tells what the player owns. The back end fills it, also when the answer is repeated later.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class BalanceAttribute(Balance of) : Attribute
{
    public Balance Of => of;
}

/// <summary>
/// The key under which an answer has what the call gave the player. The back end puts it there, and the client's game takes it.
/// "rewardObj.duzuRewards" is a key inside another, "rewards[]" a list, and "" the answer itself.
/// </summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class GrantsAttribute(string key) : Attribute
{
    public string Key => key;
    /// <summary>The key under which other servers write what was given.</summary>
    public string Other { get; init; } = "";
    /// <summary>Whether the balances in the same answer still lack what was given.</summary>
    public bool IsApart { get; init; }
    /// <summary>Whether the balances contain what was given, except for what was in its chests.</summary>
    public bool AreChestsApart { get; init; }
    /// <summary>Whether coins and cash are told by the balances alone.</summary>
    public bool LeavesOutMoney { get; init; }
    /// <summary>
    /// Whether the key has only the contents of the chest that the call opened. Anything else that was given stands under the usual key.
    /// </summary>
    public bool IsChest { get; init; }
    /// <summary>The <see cref="IGrantForm"/> in which the grant is written; null for the usual form.</summary>
    public Type? Form { get; init; }
}

/// <summary>A special form in which some answers write what was given.</summary>
public interface IGrantForm
{
    /// <param name="place">The node of the answer that has the grant.</param>
    /// <param name="granted">The grant in its usual form.</param>
    void Write(JSONNode place, JSONNode granted);
    IEnumerable<JSONNode> Read(JSONNode place);
}

/// <summary>Knows how answers of one record type tell what was given and what the player owns.</summary>
public sealed class AnswerForm
{
    private const string Usual = "granted", List = "[]";
    private static readonly ConcurrentDictionary<Type, AnswerForm> all_ = new();

    private readonly GrantsAttribute grants_;
    private readonly string[] path_;
    private readonly IGrantForm? form_;
    private readonly string[] keys_;
    private readonly bool isShared_;

    /// <summary>Whether the answer's record is empty: the server only says that the call is done.</summary>
    public bool SaysNothing { get; }
    public IReadOnlyList<(string Key, Balance Of)> Balances { get; }

    private AnswerForm(Type type)
    {
        grants_ = type.GetCustomAttribute<GrantsAttribute>() ?? new(Usual);
        form_ = grants_.Form is { } form ? (IGrantForm)Activator.CreateInstance(form)! : null;
        path_ = grants_.Key.Replace(List, "").Split('.', StringSplitOptions.RemoveEmptyEntries);
        keys_ = [.. type.GetFields().Where(field => !field.IsStatic && !field.IsDefined(typeof(NonSerializedAttribute)))
            .SelectMany(field => field.GetCustomAttribute<KeyAttribute>()?.Names ?? [field.Name])];
        isShared_ = type.IsSubclassOf(typeof(SharedAnswer));
        SaysNothing = keys_.Length == 0 && grants_.Key == Usual;
        Balances = [.. type.GetFields().Where(field => field.IsDefined(typeof(BalanceAttribute)))
            .Select(field => (field.GetCustomAttribute<KeyAttribute>()?.Names[0] ?? field.Name, field.GetCustomAttribute<BalanceAttribute>()!.Of))];
    }

    public static AnswerForm Of(Type type) => all_.GetOrAdd(type, static t => new(t));

    /// <summary>Whether an answer has any field of its record, or a grant. A server that only says "success" hasn't done what it was asked.</summary>
    public bool IsSaid(JSONNode answer) => SaysNothing || Array.Exists(keys_, answer.Has) || Granted(answer).Any(granted => granted.Count > 0)
        || isShared_ && answer.Count > 0;

    /// <summary>Writes what a call has given into its answer, under the key of the answer's record.</summary>
    public void Put(JSONNode answer, JSONNode granted)
    {
        if (grants_.LeavesOutMoney)
        {
            granted = granted.Copy();
            foreach (var money in new[] { "coins", "cash" }) granted.Remove(money);
        }
        if (granted.Count == 0) return;
        if (form_ != null)
        {
            form_.Write(Place(answer), granted);
            return;
        }
        if (grants_.IsChest)
        {
            // The contents of the first chest. The chest itself stays in the rest, to tell its type.
            var rest = granted.Copy();
            if (rest["chests"][0] is { IsObject: true } chest)
            {
                Join(Place(answer), chest["rewards"]["rewards"]);
                chest.Remove("rewards");
            }
            answer[Usual] = rest;
        }
        else if (grants_.Key.EndsWith(List, StringComparison.Ordinal)) Place(answer, path_.Length - 1)[path_[^1]] = JSONNode.Array([granted]);
        else Join(Place(answer), granted);
    }

    /// <summary>Everything that an answer says the player was given; mostly one grant.</summary>
    public IEnumerable<JSONNode> Granted(JSONNode answer)
    {
        var place = path_.Aggregate(answer, (node, key) => node[key]);
        if (!place.Exists && grants_.Other.Length > 0) place = answer[grants_.Other];
        if (form_ != null) return form_.Read(place).Where(grant => grant.Count > 0);
        if (place.IsArray) return place;
        if (!grants_.IsChest) return place.IsObject ? [place] : [];
        var rest = answer[Usual].IsObject ? answer[Usual].Copy() : JSONNode.Object();
        if (!place.IsObject) return rest.Count > 0 ? [rest] : [];
        if (!rest["chests"].IsArray) rest["chests"] = JSONNode.Array([JSONNode.Object()]);
        var chest = rest["chests"][0];
        if (!chest.Has("type")) chest["type"] = answer["chest"]["chestType"].Text;
        (chest["rewards"] = JSONNode.Object())["rewards"] = place;
        return [rest];
    }

    private JSONNode Place(JSONNode node, int depth = int.MaxValue)
    {
        foreach (var key in path_.Take(depth)) node = node[key].IsObject ? node[key] : node[key] = JSONNode.Object();
        return node;
    }

    private static void Join(JSONNode node, JSONNode more)
    {
        foreach (var (key, value) in more.Entries) node[key] = value;
    }

    /// <summary>What an answer says the player owns; null when it doesn't.</summary>
    public long? Find(JSONNode answer, Balance balance)
    {
        foreach (var (key, of) in Balances)
            if (of == balance && answer[key].Kind == JSONKind.Number) return answer[key].Long + Granted(answer).Sum(granted => Apart(granted, of));
        return null;
    }

    /// <summary>How much of a grant the balances leave out.</summary>
    public long Apart(JSONNode granted, Balance balance)
    {
        var key = balance switch { Balance.Coins => "coins", Balance.Cash => "cash", _ => "xp" };
        return (grants_.IsApart ? granted[key].Long : 0) + (grants_.IsApart || grants_.AreChestsApart
            ? granted["chests"].Sum(chest => chest["rewards"]["rewards"][key].Long)
            : 0);
    }
}
