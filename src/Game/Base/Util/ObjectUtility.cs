using System.Reflection;
using System.Text.Encodings.Web;
using System.Text.Json;

namespace Vantry.Game;

/// <summary>Converts pictures and vectors, and copies the fields of objects.</summary>
public static class ObjectUtility
{
    private const BindingFlags c_Instance = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic;

    /// <summary>Null if the data aren't a picture.</summary>
    public static SKImage? BytesToTexture(byte[] bytes) => bytes.Length > 0 ? SKImage.FromEncodedData(bytes) : null;

    public static Sprite? BytesToSprite(byte[] bytes) => BytesToTexture(bytes).ToSprite(0.5f, 0.5f);

    /// <summary>A sprite with the whole picture and the given pivot.</summary>
    public static Sprite? ToSprite(this SKImage? self, float pivotX, float pivotY)
    {
        if (self == null)
        {
            return null;
        }

        float width = self.Width / Sprites.Scale;
        float height = self.Height / Sprites.Scale;
        return new Sprite(
            "",
            new SpritePage(() => self),
            self.Info.Rect,
            SKRect.Create(-pivotX * width, (pivotY - 1) * height, width, height)
        );
    }

    public static Vector2 ToVector2(this Vector3 self) => new(self.X, self.Y);

    public static Vector3 ToVector3(this Vector2 self) => new(self, 0);

    /// <summary>Copies the fields of an object to another one, except those that are null.</summary>
    public static void CloneByReflection<T>(T soure, T target)
        where T : class
    {
        for (var type = soure.GetType(); type != null && type != typeof(object); type = type.BaseType)
        {
            foreach (var field in type.GetFields(c_Instance | BindingFlags.DeclaredOnly))
            {
                if (field.GetValue(soure) is { } value)
                {
                    field.SetValue(target, value);
                }
            }
        }
    }
}

public static class JsonHelper
{
    private static readonly JsonSerializerOptions s_Options = new() { Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping };

    public static string ToJson(string[] array) => JsonSerializer.Serialize(array, s_Options);
}
