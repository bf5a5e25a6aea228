namespace Vantry.Game;

/// <summary>Data for the picture of an item, which is fitted into its parent.</summary>
public class UIEntityItemParam
{
    public int configID;
    public UINode? parent;

    /// <summary>The rotation in degrees.</summary>
    public Vector3 RotationVec;
    public bool IsNotPlayAnim;
    public string AnimStateName = "";

    /// <summary>Whether this animation is repeated, with pauses.</summary>
    public bool IsPlaySpecialLoopAnim;

    /// <summary>How often the usual animation plays in between; 0 for the default.</summary>
    public int SpecialLoopAnimInterval;

    /// <summary>The scale; null for the one in the item's row.</summary>
    public float? ScaleFactor;

    /// <summary>Whether the picture appears with an animation: it grows, shrinks a little, and grows again.</summary>
    public bool IsLerp;
    public float initialScaleTime = 0.4f;
    public float shrinkTime = 0.1f;
    public float regrowTime = 0.1f;
    public float maxScale = 1;
    public float midScale = 0.8f;

    /// <summary>An emoji that is shown when the picture opens.</summary>
    public string EmojiName = "";

    /// <summary>A button whose clicks count as clicks on the picture.</summary>
    public Button? Button_ClickUIEntity;
    public Action<UIEntityItem>? OnOpen;
    public Action<UIEntityItem>? OnClickEntityFunc;

    /// <summary>The number of items, for the description.</summary>
    public int Num;
}

/// <summary>Data for the picture of a glass pot with its content.</summary>
public sealed class UIEntityItemGlassPotParam : UIEntityItemParam
{
    public int ContentConfigId;
}
