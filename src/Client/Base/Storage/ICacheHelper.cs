namespace Vantor.ExposedInterface;

/// <summary>Stored values, as the live-ops library asks for them.</summary>
public interface ICacheHelper
{
    void SaveBoolToCache(string keyname, bool value);
    bool GetBoolFromCache(string keyname, bool defaultValue);
    void SaveIntToCache(string keyname, int value);
    int GetIntFromCache(string keyname, int defaultValue);
    void SaveFloatToCache(string keyname, float value);
    float GetFloatFromCache(string keyname, float defaultValue);
    void SaveStringToCache(string keyname, string? value);
    string GetStringFromCache(string keyname, string defaultValue);
    void SaveDateTime(string keyname, DateTime value);
    DateTime GetDateTimeFromCache(string keyname, DateTime fallback);
    void SaveLong(string key, long value);
    long GetLong(string key, long fallback);
    void SaveStringToFile(string filename, string content);
    /// <summary>The text of a file; empty when there is none.</summary>
    string ReadStringFromFile(string filename);
}
