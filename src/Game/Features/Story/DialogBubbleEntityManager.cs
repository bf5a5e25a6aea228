namespace Vantry.Game;

/// <summary>Plays dialogues in speech bubbles on the map.</summary>
public sealed class DialogBubbleEntityManager : SingLeton<DialogBubbleEntityManager>
{
    private const int c_Priority = 90;
    private const int c_Order = 1;
    private const float c_CameraSize = 35;
    private const float c_ZoomTime = 0.5f;
    private const float c_HeightOverSpeaker = 3;
    private const float c_HeightOverThing = 7;

    /// <summary>Lets an entity of the map talk with the player's figure. The camera can't be moved until the dialogue ends.</summary>
    /// <returns>The id of the bubble, which can be hidden early.</returns>
    public int OpenDialogBubbleEntity(Node role1, Vector3 role2, int storyId)
    {
        GameEntry.Event.Fire(this, PlayCloseAnimEventArgs.Create());
        var camera = GameEntry.CameraManager;
        camera.SetCameraIsLock(true);
        camera.ProhibitZooming = true;
        camera.PlayCameraZoomAnim(c_CameraSize, c_ZoomTime);
        RoleMgr.Instance.PlayerRole?.ToAppearIdle(role2, 0);
        int id = GameEntry.Entity.GenerateSerialId();
        GameEntry.Entity.ShowEntity<UIDialogueBubbletEntity>(
            "EntityUI/UIDialogueBubblet",
            "ItemUI",
            c_Priority,
            new UIDialogueBubbleEntityData(id, role1.LocalPosition, new Vector2(0, c_HeightOverSpeaker), SortingLayers.ItemAndElf, c_Order)
            {
                StoryId = storyId,
                Role1vec = role1.LocalPosition,
                Role2vec = role2,
            }
        );
        return id;
    }

    /// <summary>Shows a speech bubble over an entity of the map.</summary>
    public int OpenVoiceEntity(Node thing)
    {
        int id = GameEntry.Entity.GenerateSerialId();
        GameEntry.Entity.ShowEntity<UIVoiceOverPlotEntity>(
            "EntityUI/UIVoiceOverPlot",
            "ItemUI",
            c_Priority,
            new UIVoiceOverEntityData(id, thing.LocalPosition, new Vector2(0, c_HeightOverThing), SortingLayers.ItemAndElf, c_Order)
            {
                StoryId = Story.Wonders,
            }
        );
        return id;
    }
}
