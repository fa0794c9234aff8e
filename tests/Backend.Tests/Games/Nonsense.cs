namespace Duzu.Backend.Tests;

/// <summary>Messages of every kind that the game can send, as they are, out of place, or with something wrong in them.</summary>
public sealed class Nonsense(Random random, params string[] names)
{
    private static readonly string[] messages_ = [.. typeof(WsGameMessage).Assembly.GetTypes()
        .Where(type => type.IsSubclassOf(typeof(WsGameMessage)) && type is { IsAbstract: false, ContainsGenericParameters: false }
            && type.GetConstructor([]) != null)
        .Select(type => ((WsGameMessage)Activator.CreateInstance(type)!).ToText())];

    public static int Kinds => messages_.Length;

    public string Next()
    {
        var message = JSONNode.Parse(messages_[random.Next(messages_.Length)]);
        for (var faults = random.Next(4); faults > 0; faults--) Spoil(message["MP"]);
        var text = message.ToString();
        return random.Next(20) switch
        {
            0 => text[..random.Next(text.Length)],
            1 => text.Replace(text[random.Next(text.Length)], (char)random.Next(1, 0x300)),
            2 => Value().ToString(),
            _ => text,
        };
    }

    private void Spoil(JSONNode node)
    {
        if (node.Count == 0) return;
        var key = node.Keys[random.Next(node.Count)];
        if (node[key].IsObject && random.Next(2) == 0) Spoil(node[key]);
        else node[key] = Value();
    }

    private JSONNode Value() => random.Next(13) switch
    {
        < 4 => random.Next(-1, 6),
        4 => int.MaxValue,
        5 => long.MinValue,
        6 => 1e300,
        7 => random.Next(2) == 0,
        8 => JSONNode.Null(),
        9 => JSONNode.Array([Value(), "x"]),
        10 => new string('x', random.Next(3000)),
        _ => names[random.Next(names.Length)],
    };
}
