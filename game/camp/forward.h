#pragma once
class SerializedVariable;
