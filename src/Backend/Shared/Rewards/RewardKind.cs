using System.Reflection;
using System.Text.Json;

namespace Duzu.Backend.Rewards;

/// <summary>The key of a kind of reward, such as "coins".</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class RewardKeyAttribute(string key) : Attribute
{
    public string Key => key;
}

/// <summary>A kind of reward; <see cref="All"/> has every kind by its key.</summary>
public abstract class RewardKind
{
    internal static readonly IReadOnlyDictionary<string, Type> All = typeof(RewardKind).Assembly.GetTypes()
        .Where(type => type.IsSubclassOf(typeof(RewardKind)) && !type.IsAbstract).ToDictionary(type => type.GetCustomAttribute<RewardKeyAttribute>()!.Key);

    internal static Type ValueOf(string key) =>
        All.TryGetValue(key, out var kind) ? kind.BaseType!.GetGenericArguments()[0] : throw new JsonException($"There is no reward \"{key}\"");

    internal abstract void Give(Grant grant, object value);
}

/// <summary>
/// One kind of reward, in the folder of the feature that it belongs to. The class needn't be registered, and its constructor may take services.
/// </summary>
/// <typeparam name="T">
/// What stands under its key; like all content it refuses what is wrong in <see cref="System.Text.Json.Serialization.IJsonOnDeserialized"/>.
/// </typeparam>
public abstract class RewardKind<T> : RewardKind where T : notnull
{
    /// <summary>Gives the reward to the player, and adds it to what the client is told.</summary>
    protected abstract void Give(Grant grant, T value);
    internal sealed override void Give(Grant grant, object value) => Give(grant, (T)value);
}
