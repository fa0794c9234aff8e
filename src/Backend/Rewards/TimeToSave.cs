/*
 * Holds a number of minutes and throws a JsonException for less than one when read from JSON.
 */
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Duzu.Backend.Rewards;

/// <summary>{ "minutes": 30 }</summary>
public sealed record TimeToSave(int Minutes) : IJsonOnDeserialized
{
    public void OnDeserialized()
    {
        if (Minutes < 1) throw new JsonException("At least a minute can be saved");
    }
}
