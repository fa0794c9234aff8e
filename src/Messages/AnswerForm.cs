using System.Collections.Concurrent;
using System.Reflection;
using Engine;

namespace Duzu;

public enum Balance { Coins, Cash, Xp }

/// <summary>A field of an answer that tells what the player owns. The back end fills it, also when the answer is repeated later.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class BalanceAttribute(Balance of) : Attribute
{
    public Balance Of => of;
}

/// <summary>Under which key an answer brings what the call has given the player. The back end writes it, and the client's game learns of it.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class GrantsAttribute(string key) : Attribute
{
    public string Key => key;
    /// <summary>The balances of the same answer don't contain it yet.</summary>
    public bool IsApart { get; init; }
    /// <summary>Coins and cash are told by the balances alone.</summary>
    public bool LeavesOutMoney { get; init; }
}

/// <summary>What all answers have in common, wherever their records say it.</summary>
public sealed class AnswerForm
{
    private static readonly ConcurrentDictionary<Type, AnswerForm> all_ = new();

    private readonly bool leavesOutMoney_;

    public string GrantsKey { get; }
    public bool IsApart { get; }
    public IReadOnlyList<(string Key, Balance Of)> Balances { get; }

    private AnswerForm(Type type)
    {
        var grants = type.GetCustomAttribute<GrantsAttribute>();
        (GrantsKey, IsApart, leavesOutMoney_) = (grants?.Key ?? "granted", grants?.IsApart ?? false, grants?.LeavesOutMoney ?? false);
        Balances = [.. type.GetFields().Where(field => field.IsDefined(typeof(BalanceAttribute)))
            .Select(field => (field.GetCustomAttribute<KeyAttribute>()?.Names[0] ?? field.Name, field.GetCustomAttribute<BalanceAttribute>()!.Of))];
    }

    public static AnswerForm Of(Type type) => all_.GetOrAdd(type, static t => new(t));

    /// <summary>What the answer brings of that which was given.</summary>
    public JSONNode Tell(JSONNode granted)
    {
        if (!leavesOutMoney_) return granted;
        var things = granted.Copy();
        foreach (var money in new[] { "coins", "cash" }) things.Remove(money);
        return things;
    }

    /// <summary>What an answer says the player owns; null when it doesn't.</summary>
    public long? Find(JSONNode answer, Balance balance)
    {
        foreach (var (key, of) in Balances)
            if (of == balance && answer[key].Kind == JSONKind.Number) return answer[key].Long + (IsApart ? Granted(answer[GrantsKey], of) : 0);
        return null;
    }

    public static long Granted(JSONNode granted, Balance balance) => granted[balance switch { Balance.Coins => "coins", Balance.Cash => "cash", _ => "xp" }].Long;
}
