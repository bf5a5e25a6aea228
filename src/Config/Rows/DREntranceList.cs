/*
 * Turns the position texts of an entrance into a direction and an order for its button. Each
 * property parses its column on first use and keeps the result.
 */
namespace Vantry.Config;

public enum MainFormDirectionType : byte
{
    None,
    Up,
    Down,
    Left,
    Right,
    Sidebar,
    RightDown,
    LeftDown,
}

/// <summary>The position of an entrance's button in the main form.</summary>
public sealed record MainFormUILocation(MainFormDirectionType DirectionType, int Order);

public sealed partial class DREntranceList
{
    private MainFormUILocation? m_MainMapUILocation;
    private MainFormUILocation? m_OperateMapUILocation;

    /// <summary>
    /// Null isn't kept by ??=, so a text that can't be read is parsed and reported again at each
    /// read.
    /// </summary>
    public MainFormUILocation? GetMainMapUILocation => m_MainMapUILocation ??= MainMapUIStr == "" ? null : StringToUILocation(MainMapUIStr);
    public MainFormUILocation? GetOperateMapUILocation =>
        m_OperateMapUILocation ??= OperateMapUIStr == "" ? null : StringToUILocation(OperateMapUIStr);

    /// <summary>Reads a position such as "Right,3".</summary>
    public static MainFormUILocation? StringToUILocation(string text)
    {
        string[] parts = text.Split(',');
        // Case matters: "right,3" is reported as an error and gives null.
        if (!Enum.TryParse(parts[0], out MainFormDirectionType direction))
        {
            ConfigEnv.Error("入口表参位置字段数填写错误，让策划检查一下");
            return null;
        }

        // "Up" alone gives order 0, and so does an order that isn't a number.
        return new MainFormUILocation(direction, parts.Length > 1 ? ParameterText.Number(parts[1]) : 0);
    }
}
