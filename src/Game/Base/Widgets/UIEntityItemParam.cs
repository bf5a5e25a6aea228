namespace Vantry.Game;

/// <summary>How the picture of a thing is shown. It fits into its parent.</summary>
public class UIEntityItemParam
{
    public int configID;
    public UINode? parent;

    /// <summary>Degrees.</summary>
    public Vector3 RotationVec;
    public bool IsNotPlayAnim;
    public string AnimStateName = "";

    /// <summary>Plays that movement once in a while, and rests between.</summary>
    public bool IsPlaySpecialLoopAnim;

    /// <summary>Turns of rest between; 0 for the usual.</summary>
    public int SpecialLoopAnimInterval;

    /// <summary>The caller's scale in place of the one of the row.</summary>
    public float? ScaleFactor;

    /// <summary>It grows out of nothing, shrinks a little and grows back.</summary>
    public bool IsLerp;
    public float initialScaleTime = 0.4f, shrinkTime = 0.1f, regrowTime = 0.1f, maxScale = 1, midScale = 0.8f;

    /// <summary>What it says as it appears.</summary>
    public string EmojiName = "";

    /// <summary>Its clicks reach the picture.</summary>
    public Button? Button_ClickUIEntity;
    public Action<UIEntityItem>? OnOpen, OnClickEntityFunc;

    /// <summary>How many, for those who ask what it is.</summary>
    public int Num;
}

/// <summary>The glass pot with what stands in it.</summary>
public sealed class UIEntityItemGlassPotParam : UIEntityItemParam
{
    public int ContentConfigId;
}
